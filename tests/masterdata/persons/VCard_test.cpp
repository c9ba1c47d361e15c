#include "masterdata/persons/VCard.h"
#include "platform/data/EError.h"

namespace {

TEST(VCard, WhatIsWrittenIsPlainShortLinesAndReadsBackTheSame)
{
    const TVCardRec card{{"Źdźbło; junior", "Łucja", "Żaneta", "lz", "dr", "Stal = Żelazo", "Dział zakupów", "Księgowa",
                          0, QDate(1985, 3, 12)},
                         QString("Zażółć gęślą jaźń; i jeszcze raz. ").repeated(6) + "\nEND:VCARD",
                         {"", "Długa 12/5", "Gdańsk", "pomorskie", "80-001", "Polska"},
                         {"", "Krótka 1", "Łódź", "", "90-001", ""},
                         {{TVCardContact::Mobile, "+48600100200"},
                          {TVCardContact::Fax, "+48581234567", true},
                          {TVCardContact::Mail, "a@b.example"},
                          {TVCardContact::Mail, "c@d.example"}}};
    const QByteArray text = WriteVCard(card);
    EXPECT_TRUE(text.startsWith("BEGIN:VCARD\r\nVERSION:2.1\r\nN;CHARSET=UTF-8;ENCODING=QUOTED-PRINTABLE:=C5=B9d"));
    for (const QByteArray &line : text.split('\n')) {
        EXPECT_LE(line.trimmed().size(), 76) << line.toStdString();
        EXPECT_FALSE(line.startsWith(' ') || line.endsWith(":\r")) << line.toStdString();
        EXPECT_EQ(line, QString::fromUtf8(line).toLatin1());
    }
    EXPECT_TRUE(ReadVCard(text) == card) << text.toStdString();
}

TEST(VCard, NamesAreReadAsAddressBooksWriteThem)
{
    for (const QByteArray lines : {
             "VERSION:3.0\r\nN:Wójcik;Paweł;;;",
             "VERSION:3.0\nN:W\xC3\n \xB3jcik;Pa\n\tweł", // folded inside a letter
             "VERSION:4.0\nn;SORT-AS=\"a:b\":Wójcik;Paweł",
             "VERSION:4.0\nFN:Paweł Wójcik",
             "VERSION:2.1\r\nN;CHARSET=UTF-8;ENCODING=QUOTED-PRINTABLE:=57=C3=\r\n=B3jcik;Pawe=C5=82",
             "VERSION:2.1\r\nN;LANGUAGE=pl;CHARSET=iso-8859-2;QUOTED-PRINTABLE:W=F3jcik;Pawe=B3",
             "VERSION:2.1\r\nN:W\xF3jcik;Pawe\xB3",
         }) {
        SCOPED_TRACE(lines.toStdString());
        const auto card = ReadVCard("BEGIN:VCARD\r\n" + lines + "\r\nEND:VCARD\r\nBEGIN:VCARD\r\nN:Inny\r\nEND:VCARD");
        ASSERT_TRUE(card);
        EXPECT_EQ(card->Person.Nazwisko + u' ' + card->Person.Imie1, "Wójcik Paweł");
    }
}

TEST(VCard, LaterVersionsHaveTypesGroupsAndEscapes)
{
    const auto card = ReadVCard("\xEF\xBB\xBF"
                                "BEGIN:VCARD\nVERSION:3.0\nN:Kot;Ala\nORG:Kot\\, Pies\\; i spółka;Zbyt\n"
                                "PHOTO;ENCODING=b;TYPE=JPEG:AAAA=\n BBBB==\nNOTE:raz\\ndwa\nBDAY:1990-07-24T00:00:00Z\n"
                                "EMAIL;type=INTERNET:b@x.example\nitem1.EMAIL;type=INTERNET;type=pref:a@x.example\n"
                                "TEL;TYPE=\"cell,home\";VALUE=uri:tel:+48600100200\n"
                                "item2.ADR;TYPE=WORK:;;Polna 1;Łódź;;90-001;Polska\nEND:VCARD\n");
    ASSERT_TRUE(card);
    EXPECT_EQ(card->Person.Firma, "Kot, Pies; i spółka");
    EXPECT_EQ(card->Note, "raz\ndwa");
    EXPECT_EQ(card->Person.DataUrodzenia, QDate(1990, 7, 24));
    EXPECT_EQ(card->WorkAddress.Miejscowosc, "Łódź");
    EXPECT_TRUE(card->HomeAddress.IsEmpty());
    const QList<TVCardContact> contacts{{TVCardContact::Mail, "a@x.example"},
                                        {TVCardContact::Mail, "b@x.example"},
                                        {TVCardContact::Mobile, "+48600100200", true}};
    EXPECT_TRUE(card->Contacts == contacts);
}

TEST(VCard, OtherTextsAndImpossibleDatesAreRefused)
{
    EXPECT_FALSE(ReadVCard("N:Kot\nBEGIN:VCARD"));
    EXPECT_FALSE(ReadVCard(""));
    EXPECT_THROW(ReadVCard("BEGIN:VCARD\nBDAY:19901332\nEND:VCARD"), EError);
}

} // namespace
