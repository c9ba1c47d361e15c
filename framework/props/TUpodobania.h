#pragma once

#include <QColor>
#include <QDate>
#include <QFont>
#include <QStringList>

#include "TProfileStored.h"

#include "platform/data/TClientDataSet.h"
#include "platform/data/TDecimal.h"

/// What a preference is: tells its editor.
enum TPreferenceType {
    upChoice = 3, // the position of one of its lines
    upFloat = 5,
    upDate = 7,
    upBool = 11,
    upString = 256, // its lines are suggestions
    upMemo = 266,
    upBlob = 267,     // the bytes of a file
    upDateTime = 277, // kept and typed as a day
    upColor = 279,
    upObject = 367, // from here on they are only named, but for the font
    upFont = 468,
    upGraphic = 472,
    upIcon,
    upBitmap,
    upMetafile
};

/// What a user prefers in a place, a list or an editor: named values, kept in his profile.
class TUpodobania : public TProfileStored
{
public:
    TUpodobania(int type, const QString &idStored);

    /// Gives a preference its type and the lines to choose from; its value stays.
    void DefineValue(const QString &name, TPreferenceType type, const QStringList &lines = {});

    // A preference that is not there yet is added with the value given.
    QString ReadString(const QString &name, const QString &value = {}) { return Read(name, upString, value); }
    QString ReadMemo(const QString &name, const QString &value = {}) { return Read(name, upMemo, value); }
    int ReadInteger(const QString &name, int value = 0);
    bool ReadBool(const QString &name, bool value = false);
    TDecimal ReadFloat(const QString &name, const TDecimal &value = 0);
    QDate ReadDate(const QString &name, QDate value = {});
    QColor ReadColor(const QString &name, const QColor &value = {});
    QFont ReadFont(const QString &name, const QFont &value = {});
    QByteArray ReadBlob(const QString &name) const;

    void WriteString(const QString &name, const QString &value) { Write(name, upString, value); }
    void WriteMemo(const QString &name, const QString &value) { Write(name, upMemo, value); }
    void WriteInteger(const QString &name, int value) { Write(name, upChoice, QString::number(value)); }
    void WriteBool(const QString &name, bool value) { Write(name, upBool, value ? "1" : "0"); }
    void WriteFloat(const QString &name, const TDecimal &value) { Write(name, upFloat, value.ToString()); }
    void WriteDate(const QString &name, QDate value);
    void WriteColor(const QString &name, const QColor &value);
    void WriteFont(const QString &name, const QFont &value) { Write(name, upFont, value.toString()); }
    void WriteBlob(const QString &name, const QByteArray &value) { Write(name, upBlob, value); }

    /// The user changes them in a window; true when he did. Nothing happens while there is no such window.
    bool Edit();
    /// The rows behind them, for that window.
    TClientDataSet &DataSet() { return FValues; }

    QString GetPropsText() override { return FValues.XMLData(); }
    void SetPropsText(const QString &text) override;

private:
    void EditRow(const QString &name);
    QString Read(const QString &name, TPreferenceType type, const QString &value);
    void Write(const QString &name, TPreferenceType type, const QVariant &value);

    TClientDataSet FValues;
};
