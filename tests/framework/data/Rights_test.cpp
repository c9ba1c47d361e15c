#include "framework/data/Rights.h"

#include "framework/forms/TDefaultDBScreenApplication.h"
#include "support/TTestUser.h"

TEST(Rights, WhatEachLevelAllows)
{
    const struct
    {
        TRightOperation Operation;
        int Level;
        bool Own;
        TRecordAccess Access;
        const char *Told;
    } cases[] = {
        {roOther, 0, false, raRefused, "do oglądania tych pozycji."},
        {roOther, 1, false, raFull, nullptr},
        {roNew, 1, false, raRefused, "do tworzenia tych danych."},
        {roNew, 2, false, raFull, nullptr},
        {roEdit, 0, true, raRefused, "do oglądania tych pozycji."},
        {roEdit, 2, true, raReadOnly, "możesz wyłącznie przeglądać"},
        {roEdit, 3, false, raReadOnly, "operacja innego użytkownika"},
        {roEdit, 3, true, raFull, nullptr},
        {roEdit, 4, false, raFull, nullptr},
    };
    TDefaultDBScreenApplication screen;
    TTestUser user;
    for (const auto &one : cases) {
        SCOPED_TRACE(testing::Message() << one.Operation << " at level " << one.Level);
        if (one.Told)
            user.Expect([&](QDialog &dialog) {
                EXPECT_TRUE(TTestUser::Sees(dialog, one.Told));
                TTestUser::Press(dialog, "OK");
            });
        EXPECT_EQ(CheckRecordOperation(one.Operation, one.Level, "kontrah|poziom", [&] { return one.Own; }),
                  one.Access);
    }
    EXPECT_TRUE(CheckOperation(roDelete, 5, "kontrah|poziom"));
    user.Expect([&](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "do usuwania tych danych."));
        EXPECT_TRUE(TTestUser::Sees(dialog, "\"kontrah|poziom\""));
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_FALSE(CheckOperation(roDelete, 4, "kontrah|poziom"));
}
