#pragma once

#include "documents/engine/C_ShlOperacje.h"
#include "documents/header/C_HeaderRules.h"
#include "documents/header/C_SubOperKontrahOP.h"

/// The header of a document in the server's edit buffer, and every call by which the program has the server work on
/// that buffer. What is posted here lies on the server at once; only ApplyBuffer makes it the document's own. TDOpngE
/// owns it with the shells of its details.
class TShellOpngE : public TShlOperacje
{
    Q_OBJECT
public:
    TShellOpngE();
    ~TShellOpngE() override;

    /// Opens a buffer for the document: "EDIT", or "NEW" with what is known of it and a statement that fills in the
    /// rest. True when it may not be; the user has been told. Asks what becomes of changes that somebody has left
    /// behind.
    static bool InitBuffer(const QString &document, const QString &mode, const QString &values = {},
                           const QString &corrected = {}, const TSqlText &filled = {});
    /// Statements that change the buffer, parted by ";": all of them hold, or none.
    static void Change(const TSqlText &statements);
    /// "Post", "Cancel", "ChangeWaluta"... A failure raises.
    static void Let(const QString &action, const QString &document, const QString &value = {},
                    const QString &option = {});
    static TSqlText LetCall(const QString &action, const QString &document, const QString &value = {},
                            const QString &option = {});

    /// What the document may and has, as the server sees it: "OpTyp", "IsKorekta", "Need_Update", "LabelInfo1"... (the
    /// view v_ng_e_rec). Never null; closed without a buffer.
    const TDataSet &Record() const { return *FRecord; }
    TSqlText RecordCall() const;
    void TakeRecord(std::unique_ptr<TClientDataSet> record) { FRecord = std::move(record); }
    bool IsNew() const;
    /// One of its numbers; 0 without a buffer.
    int RecordValue(const char *field) const;
    const THeaderRules &HeaderRules() const { return *FHeaderRules; }
    void LoadRecordRights();

    /// Messages that wait for the document: 0 go on, 1 stop, 2 close the window.
    static int CheckEventMessages(const QString &document, const QString &event);
    /// True when the contractor may not be put on the document, which he will pay in that way.
    static bool CheckNewKontrahent(const QString &document, const QString &contractor, int kind, bool &paysLater);

    /// What was posted here and in the details and the server does not have yet: a lost connection has held it back, or
    /// the server has refused it, and does so again.
    void SendRows();
    /// Raises an error when the document breaks a rule that the company has made for the moment of saving.
    void CheckRules() const;
    /// Whether the stock allows the document; silent, as TBufferSave has it.
    bool CheckStockShortages(bool silent);
    /// The buffer becomes the document, unasked. A failure raises and leaves the buffer as it is.
    void ApplyBuffer();

    /// The end of editing: nothing of the buffer stays.
    void ClearBuffer();
    /// Reads again what the server has made of the buffer, after that call if there is one.
    void RefreshAll(const TSqlText &call = {});
    /// The server has summed it anew, which nobody looks at now: it is read before anybody edits it.
    void ReadLater() { FIsStale = true; }
    void ReadIfStale();
    /// The user chooses another warehouse for the document.
    void ChangeWarehouse(bool source);
    void SetWarehouse(bool source, int warehouse);

    /// Takes back what has not been saved.
    void CancelChanges() override;
    QString GetMainTableName() override { return "opng_e"; }

protected:
    void BeforeOpenForKey(const QVariant &key) override;
    void BeforeEditEvents() override;
    void AfterEditEvents() override;
    void CreateExtraFields() override;
    void AfterPostHook() override;
    void ApplyRecord() override { Send(); }

private:
    void Send();

    TSubOper_KontrahOP FKontrah;
    std::unique_ptr<THeaderRules> FHeaderRules;
    QString FDocument; // that is being opened
    bool FIsStale = false;
    std::unique_ptr<TClientDataSet> FRecord;
};
