#pragma once

#include "platform/forms/Form.h"

class TShellAntropometryczne;

// Parts of forms about a person. They name fields of the record that the form stands over, which is also the source
// given here.

struct TAdresCtrlProps
{
    QString Prefix; // of the address's fields: "AZAM_", "AMEL_" or "AKOR_"
    QString Caption = " Adres ";
    bool ShowKraj = true, ShowGmina = true, ShowWojewodztwoPowiat = true, ShowNumbers = true;
};

struct TFRAdres : Column
{
    TFRAdres(TDataSource *person, const TAdresCtrlProps &props);
};

/// Names and sex. Interactive, the first name proposes the sex.
struct TFRDaneHR : Group
{
    explicit TFRDaneHR(TDataSource *person, bool interactive = false);
};

/// Parents, PESEL and the like: only for a record that has personal data.
struct TFRIdentyfikacja : Group
{
    TFRIdentyfikacja();
};

/// Birth, citizenship and the documents that prove who he is: only for a record that has personal data.
struct TFRDokumentyOsoby : Column
{
    TFRDokumentyOsoby();
};

/// The contractor that a record belongs to.
struct TFRKontrGUID : Group
{
    explicit TFRKontrGUID(TDataSource *record, const QString &keyField = "kontrGUID");
};

struct TFRAntropometryczne : Group
{
    explicit TFRAntropometryczne(TShellAntropometryczne &measures);
};

/// For those who hand out working clothes: who he is, and his measures.
struct TFROsobyInfo : Column
{
    TFROsobyInfo(TShellAntropometryczne &measures, bool showBasic);
};
