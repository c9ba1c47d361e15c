#pragma once

#include <QGroupBox>

#include "C_Agreements.h"
#include "crm/attachments/C_CrmDoc.h"
#include "framework/editors/TShellXMLData.h"
#include "framework/editors/TXMLForm.h"
#include "framework/forms/TPopupPresenterItems.h"

class TActionCore;
class TGridList;
struct TCommand;

/// The card that a list of agreements stands on: it knows the values to begin with, and prints.
class IXMLFormOwner : public IXMLFormProvider
{
public:
    virtual void Present(TPrintKind kind, const TAgreement &agreement) = 0;
    /// A new form repeats what the database says of the event. False when the card can't be saved.
    virtual bool SaveCard() = 0;
};

/// What was agreed for an event: forms that a company has drawn in XML, filled in by the clerk. They are kept in
/// versions (xml_form_values), or among the event's documents, where files may stand beside them. Each change is saved
/// at once.
class TFRXMLDataList : public QGroupBox
{
    Q_OBJECT
public:
    struct TForm
    {
        QString File; // of the definition
        QString Title = "Dokumenty ...";
        QString Name = "Dokument"; // what a version is called, before its number
        bool Single = true;        // one only, which changes overwrite
    };
    TFRXMLDataList(IXMLFormOwner &owner, const TForm &form);
    /// The forms among the event's documents. These belong to the event's shell.
    TFRXMLDataList(IXMLFormOwner &owner, const TForm &form, TShlCrmDoc &documents);
    ~TFRXMLDataList() override;

    /// Reads them; an event that is not saved yet has none.
    void SetEventGUID(const QString &event);
    /// Without it everybody may change them.
    std::function<bool()> MayChange;

    int Count() const;
    /// Has the user fill in the first one, or change the current one.
    void NewOrEdit();
    void Present(TPrintKind kind);

private:
    void Build();
    TActionCore *AddCommand(const TCommand &command);
    bool IsAmongDocuments() const { return FDocuments; }
    TClientDataSetBrowseShell &Rows() const;
    bool CanChange() const { return !FEvent.isEmpty() && (!MayChange || MayChange()); }
    void Reload();

    void ActionNew();
    void ActionEdit();
    void ActionCopy();

    TXMLForm LoadForm();
    TXMLForm ReadForm(const QString &version);
    void StoreVersion(const TXMLForm &form, const QString &version);

    IXMLFormOwner &FOwner;
    const TForm FForm;
    TShlCrmDoc *const FDocuments = nullptr;
    mutable TShellXMLDataList FVersions;
    TShellXMLData FValues;
    TGridList *FGrid;
    QString FEvent;
};
