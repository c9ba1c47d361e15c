#pragma once

#include "framework/data/TAskedOnce.h"
#include "framework/editors/TEData.h"

class TDBPlacesKontrahent;
class TFRKontrahDetail;
class TShlEKontrah;

/// The card of a contractor. His contacts are saved with it; accounts, persons, industries, locations and documents
/// have windows of their own, which open only for a contractor who has been saved.
class TEKontrahent : public TEData
{
    Q_OBJECT
public:
    explicit TEKontrahent(TShlEKontrah &record) : TEKontrahent(record, "EKontrahent") {}

    TShlEKontrah &Contractor() const { return FRecord; }
    /// Asks and saves if there is anything unsaved; false when it still is.
    bool SaveBeforeDetails(const QString &question = {});

protected:
    TEKontrahent(TShlEKontrah &record, const QString &name);

    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;
    void ApplyAndInsert() override;
    // The keys for "new" and "delete" are those of the list in front.
    bool GetPresentVisible(TGUIPresentType type) const override;
    bool GetPresentEnabled(TGUIPresentType type) const override;
    void ExecutePresent(TGUIPresentType type) override;

    // The pages, in E_KontrahentPages.cpp
    TFormElement GeneralData();
    TFormElement Contacts();
    /// Without the right to see persons it is hidden.
    void DescribePersons(TEditorPages &pages, const QString &caption, bool withCare);
    void AddPersonsCommands();
    /// A new contractor like this one, in its place.
    void BeginCopy(bool withDiscounts);

private:
    using TChooseInRole = bool (TDBPlacesKontrahent::*)(QVariant &key, const QString &caption);

    TFormElement Address();
    TFormElement Roles();
    TFormElement ServiceButtons();
    TFormElement Identification();
    TFormElement Prices();
    TFormElement Limits();
    TFormElement Remarks();
    TFormElement FinancialDocuments();
    TFormElement Delivery();
    TFormElement ServiceTerms();
    TFormElement Detail(TFRKontrahDetail *list);
    TFormElement Payer(const char *fieldOfPage, bool withSymbol);
    TFormElement Town(const char *field, const char *caption);

    void AddFolderCommands();
    TFRKontrahDetail *DetailInSight() const;
    /// A text that the server is asked for only when its page is in front.
    QString Asked(const char *fieldOfPage, const TSqlText &question);

    void NipEntered();
    void LookForSimilar();
    std::function<void()> FromRole(const char *field, TChooseInRole choose, const QString &caption);
    void AddTaxRate();
    void EditAddress();
    void OpenFolder();

    TShlEKontrah &FRecord;
    QList<TFRKontrahDetail *> FDetails;
    QStringList FSimilar;
    TAskedOnce FAnswers;
};
