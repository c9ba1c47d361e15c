#pragma once

#include "framework/data/TDBAppShellModify.h"
#include "framework/data/TFieldDefsCollection.h"
#include "platform/forms/Form.h"
#include "shell/places/TPlaceRight.h"

class TEEditRecord;
struct TCellParams;

/// What there is to say of a dictionary:
///
///     {.SysId = siPowiaty,
///      .Caption = "Powiaty",
///      .Group = "Adresy",
///      .Right = "SL_POWIATY",
///      .Select = "SELECT * FROM powiaty",
///      .Columns = {Col("powiat", "Nazwa powiatu", 40).Required()}}
///
/// Its place, its window and its editor follow from that.
struct TDictionary
{
    int SysId;
    QString Caption;
    QString Group; // the menu within "Słowniki" in which it stands; none: there itself
    QString Icon = "view-list-text";
    TPlaceRight Right;  // one of the few that dictionaries share, or its own
    bool InMenu = true; // else it is opened from elsewhere

    TSqlText Select; // changes are written to its first table
    QString Alias;   // what that table goes by there
    QString Key = "idn";
    QString Order;   // fields that the list is sorted by at first; none: as the SELECT has it
    QString Active;  // holds for rows still in use: the list offers to show only those
    QString Deleted; // the field that marks rows as deleted; none: they go for good
    QString Counted; // the field in which a new row has the next number

    /// The columns of the list, and all that holds for a value: choices, defaults of new rows, what is required.
    TFieldDefsCollection Columns;
    /// Colours of the list; the row is the current one.
    std::function<void(TCellParams &cell, const TDataSet &row)> Cells;
    /// The fields of the card; without them it has a field for each column that may be written.
    std::function<TFormElement(TEEditRecord &card)> Fields;
    /// Asks about a row before it is saved.
    std::function<bool(const TDataSet &row)> CanApply;
};

/// The rows of a dictionary. A list shows them all, and so does the shell in which a card edits one. One with rules of
/// its own derives from this.
class TShlSlownik : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShlSlownik(const TDictionary &dictionary, QObject *owner = nullptr);

    const TDictionary &Dictionary() const { return FDictionary; }

protected:
    void AfterOpenHook() override;
    void NewRecordHook() override;
    /// A card that has all rows before it changes and deletes only as far as the right goes.
    void BeforePostHook() override;
    /// Rows stay as long as anything refers to them, also those that are only marked as deleted.
    void BeforeDeleteHook() override;
    bool CanMarkDeleted(const QVariant &key, bool deleted) override;
    bool CanApply() override;
    void AfterApplyChanges() override;

private:
    void NeedLevel(int level) const;

    const TDictionary FDictionary;
};
