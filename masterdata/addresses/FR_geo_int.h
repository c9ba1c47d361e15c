#pragma once

#include <QWidget>

#include "C_Geo_INT.h"
#include "framework/data/TJClientDataSet.h"
#include "platform/data/TDataSource.h"

class TFormView;
struct TFormElement;

/// Edits one address: places, streets and post offices are found in the register while they are typed.
class TFRgeo_int : public QWidget
{
    Q_OBJECT
public:
    explicit TFRgeo_int(QWidget *owner = nullptr);
    ~TFRgeo_int() override;

    void LoadAddress(const QString &guid);
    /// False when a field refuses. A new address counts from then on.
    bool SaveAddress();

private:
    QString Value(const char *field) const;
    void SetValue(const char *field, const QVariant &value);
    void CountryChanged();
    bool IsDomestic() const;
    TFormElement Describe();
    TFormElement KindsOfAddress();
    TLookupList Places(TBroxSQLClientDataSet &rows);
    TLookupList Streets();

    void PlaceChanged();
    void StreetChanged();
    /// Who mistypes the place, and then types it right again, has his code back.
    void KeepZipCode();
    void FindZipCode();
    void ChoosePlace();
    void ChangeCountry();
    void SearchByZipCode();
    void ShowOnMap();
    /// The address as on an envelope, or what is known of its place.
    QString AddressText(const char *mode);

    TShellE_geo_int_adr_link FShell;
    TDataSource FSource;
    TBroxSQLClientDataSet FPlaces, FPosts, FStreets, FCountries;
    QHash<QString, QString> FTexts;
    QHash<std::pair<QString, QString>, QString> FZipCodes; // as stored or typed, by place and street
    TFormView *FView = nullptr;
    bool FForced = false; // the street is not in the register
};

/// A dialog with that frame. Without a key it makes a new address of the record, and gives its key.
bool EditAddress(QString &guid, const QString &objGUID, const QString &objTable);
