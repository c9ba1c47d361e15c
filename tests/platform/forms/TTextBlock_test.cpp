#include "platform/forms/TTextBlock.h"

#include <gtest/gtest.h>

TEST(TTextBlock, ScrollsOnlyWhatDoesNotFit)
{
    TTextBlock block(nullptr);
    block.SetText("Baza danych jest w wersji 67.\nPotrzebna jest uaktualizacja do wersji 68.");
    const QSize wanted = block.sizeHint();
    block.resize(wanted.width(), wanted.height() / 2);
    block.show();
    EXPECT_TRUE(block.verticalScrollBar()->isVisible());
    block.resize(wanted);
    EXPECT_FALSE(block.verticalScrollBar()->isVisible());
}
