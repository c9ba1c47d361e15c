#pragma once

#include <QDateTime>
#include <QTimer>

#include "C_DocumentStore.h"
#include "framework/props/JPlaces.h"
#include "reports/print/PrintObject.h"
#include "shell/start/TModule.h"

/// Hands documents to the desktop's programs and takes them back, and keeps printouts with their records.
class TDDokumenty : public QObject, public IPrintStore, private IPlacesActor
{
    Q_OBJECT
public:
    TDDokumenty();
    ~TDDokumenty() override;

    /// The desktop's opener does not wait, so the copy of a file that the user may replace is watched: once it has
    /// changed and he is back, he is asked. Programs are refused.
    void OpenDocument(const QString &key, bool edit);
    void SaveDocumentAs(const QString &key);

    // Printouts
    void AttachFiles(const IDBExtRecord &record, const QStringList &files) override;
    void StorePrintedPdf(const IDBExtRecord &record, const QByteArray &pdf, const QString &fileName,
                         const QString &description) override;
    bool SendServerMail(const IDBExtRecord &record, const QStringList &files) override;

private:
    /// A document on the disk, in a folder of its own.
    struct TCopy
    {
        QString Key, Path;
        QDateTime Written;
        QByteArray Digest; // of what the database had when it was last in step
        bool Watched = false, Declined = false;
    };

    TCopy WriteCopy(const QString &key, const QString &fileName, bool watched);
    void Notify(const QString &message, const QVariant &, const QVariant &) override;
    void LetGo();
    void LookAtCopies();
    void OfferToTakeBack(TCopy &copy);

    std::list<TCopy> FCopies;
    QTimer FWatch;
};

extern TModule<TDDokumenty> DDokumenty;

/// Puts a printout about an employee where he fetches his own. False when one was there and the user would keep it.
bool PublishForEmployees(const TDocumentLink &link, const QString &person, const QByteArray &content,
                         const QString &fileName);
