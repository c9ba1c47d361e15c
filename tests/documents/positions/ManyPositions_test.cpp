#include "documents/positions/G_ManyPositions.h"

#include <QTemporaryDir>

#include "documents/positions/C_CollectorsEvid.h"
#include "support/Decimals.h"

#include <gtest/gtest.h>

TEST(ManyPositions, SplitLeavesARestAboveZeroOrNothingIsSplit)
{
    struct TCase
    {
        const char *Whole;
        int Count, Places;
        const char *Parts;
    };
    for (const TCase &one : {TCase{"10", 3, 0, "4 3 3"},
                             {"3", 5, 0, ""},
                             {"3", 2, 0, "1 2"},
                             {"5", 3, 0, "1 2 2"},
                             {"7", 4, 0, "1 2 2 2"},
                             {"2", 2, 0, "1 1"},
                             {"100", 3, 2, "33.34 33.33 33.33"},
                             {"0.02", 3, 2, ""},
                             {"10", 1, 0, ""}}) {
        QStringList parts;
        for (const TDecimal &part : SplitIntoParts(D(one.Whole), one.Count, one.Places))
            parts += part.Trimmed().ToString();
        EXPECT_EQ(parts.join(' '), one.Parts) << one.Whole << " into " << one.Count;
    }
}

TEST(ManyPositions, CollectorTellsWhatItCannotRead)
{
    const QTemporaryDir folder;
    QFile file(folder.filePath("collector.txt"));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write("A1;2,5;x\nB2\nC3;\nD4;3.25\nE5;dwa\n;7\n\n");
    file.close();
    TSLCollectorEvidDev device(file.fileName());
    TCollectorEvidCodeQuantity collector(device);
    ASSERT_TRUE(collector.ReadAll());
    QStringList read;
    for (const auto &[code, quantity] : collector.Records())
        read += code + '=' + quantity.Trimmed().ToString();
    EXPECT_EQ(read.join(' '), "A1=2.5 B2=1 C3=1 D4=3.25");
    EXPECT_EQ(collector.Errors(), (QStringList{"Wiersz 5: \"dwa\" to nie ilość (kod E5).", "Wiersz 6: brak kodu."}));
}
