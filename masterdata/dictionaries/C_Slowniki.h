#pragma once

#include "framework/data/TDBAppShellModify.h"
#include "framework/data/TFieldDefsCollection.h"
#include "framework/filters/TFilterConteners.h"
#include "platform/forms/Form.h"

class TEEditRecord;
struct TCellParams;

/// What there is to say of a dictionary:
///
///     {.SysId = siPowiaty,
///      .Caption = "Powiaty",
///      .Group = "Adresy",
///      .Select = "SELECT * FROM powiaty",
///      .Columns = {{.FieldName = "powiat", .DisplayLabel = "Nazwa powiatu", .DisplayWidth = 40, .Required = true}}}
///
/// Its place, its window and its editor follow from that.
struct TDictionary
{
    int SysId;
    QString Caption;
    QString Group; // the menu within "Słowniki" in which it stands; none: there itself
    QString Icon = "view-list-text";
    bool InMenu = true; // else it is opened from elsewhere

    TSqlText Select; // changes are written to its first table
    QString Alias;   // what that table goes by there
    QString Key = "idn";
    QString Right;  // says what the user may do with rows; none: the place's
    QString Order;  // fields that the list is sorted by at first; none: as the SELECT has it
    QString Active; // holds for rows still in use: the list offers to show only those

    /// Of the list, and all that holds for a value: choices, defaults of new rows, what is required.
    TFieldDefsCollection Columns;
    /// Colours of the list; the row is the current one.
    std::function<void(TCellParams &cell, const TDataSet &row)> Cells;
    /// Of the editor; without them it has a field for each column that may be written.
    std::function<TFormElement(TEEditRecord &card)> Fields;
};

/// The rows of a dictionary. They are read when somebody first needs them, and edited in their list. One with rules of
/// its own derives from this.
class TShlSlownik : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShlSlownik(const TDictionary &dictionary, QObject *owner = nullptr);

    const TDictionary &Dictionary() const { return FDictionary; }
    /// What its window offers to filter by, with what the user has set last.
    void OfferFilters();

Q_SIGNALS:
    /// Others who show its rows read them again.
    void Saved();

protected:
    void AfterOpenHook() override;
    void NewRecordHook() override;
    /// Rows stay as long as anything refers to them.
    void BeforeDeleteHook() override;
    void AfterApplyChanges() override;

private:
    const TDictionary FDictionary;
    TFilterConteners FFilters;
};
