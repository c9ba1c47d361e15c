#include "D_Dokumenty.h"

#include <QCryptographicHash>
#include <QSaveFile>
#include <QTemporaryDir>

#include "C_Dokumenty.h"
#include "framework/data/SqlWork.h"
#include "framework/props/Files.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "framework/props/Values.h"
#include "integration/mail/D_Mail.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/SafeLinks.h"
#include "shell/window/TIdleLock.h"

static const TSetting<bool> AsksForMailText("Mail", "Edycja_tresci_maila", false);

TModule<TDDokumenty> DDokumenty{ssModules};

TDDokumenty::TDDokumenty()
{
    PrintStore = this;
    FWatch.setInterval(700);
    FWatch.callOnTimeout(this, &TDDokumenty::LookAtCopies);
}

static void RemoveCopy(const QFileInfo &file)
{
    QFile::remove(file.filePath());
    QDir().rmdir(file.path());
}

TDDokumenty::~TDDokumenty()
{
    PrintStore = nullptr;
    LetGo();
}

/// Copies are of the one who has opened them.
void TDDokumenty::Notify(const QString &message, const QVariant &, const QVariant &)
{
    if (message == USERCHANGING)
        LetGo();
}

/// Changes that were not taken back stay on the disk, and so does what the user has saved beside a copy.
void TDDokumenty::LetGo()
{
    for (const TCopy &copy : FCopies)
        if (const QFileInfo file(copy.Path); !copy.Declined && file.lastModified() == copy.Written)
            RemoveCopy(file);
    FCopies.clear();
}

// Opening

static std::unique_ptr<TSQLDataSet> DocumentRow(const QString &key)
{
    auto row = SqlWork->OpenQuery("SELECT d.Nazwa, d.URL, d.Link, d.Tabela, d.Klucz, tb.Ext, " + OwnAttachments("d") +
                                  " AS CzyMoje FROM dokumenty d LEFT JOIN typy_bloba tb ON tb.Idn = d.TypBloba WHERE " +
                                  VisibleAttachments("d") + TSqlText(" AND d.GUID = ?", key));
    if (row->Eof())
        throw EError("Tego dokumentu już nie ma: ktoś go usunął.");
    return row;
}

/// The document's name, with the ending by which the desktop knows what it is.
static QString FileNameOf(const TDataSet &document)
{
    const QString name = document["Nazwa"]->AsString(), ending = document["Ext"]->AsString();
    return CleanFileName(name.endsWith(ending, Qt::CaseInsensitive) ? name : name + ending);
}

static void WriteWhole(const QString &path, const QByteArray &content)
{
    QSaveFile file(path);
    if (!file.open(QIODevice::WriteOnly) || file.write(content) < 0 || !file.commit())
        throw EError(QString("Nie można zapisać pliku \"%1\": %2").arg(path, file.errorString()));
}

static QByteArray DigestOf(const QByteArray &content)
{
    return QCryptographicHash::hash(content, QCryptographicHash::Md5).toHex();
}

static void OpenOnDesktop(const QUrl &url)
{
    if (!IsPageOrDocument(url))
        throw EError(ProgramsAreNotRun);
    if (url.isLocalFile() && !QFile::exists(url.toLocalFile()))
        throw EError(QString("Plik \"%1\" nie istnieje").arg(url.toLocalFile()));
    if (!QDesktopServices::openUrl(url))
        throw EError("Na tym komputerze nie ma programu, który otwiera takie dokumenty.");
}

static bool MayReplace(const TDataSet &document)
{
    return document["CzyMoje"]->AsBoolean() && MayWithDocumentsOf(document["Tabela"]->AsString(), daEdit);
}

void TDDokumenty::OpenDocument(const QString &key, bool edit)
{
    const auto row = DocumentRow(key);
    const TDataSet &document = *row;
    if (document["Link"]->AsInteger() == skFileLink)
        return OpenOnDesktop(QUrl::fromUserInput(document["URL"]->AsString()));
    const bool watched = edit && MayReplace(document);
    FCopies.push_back(WriteCopy(key, FileNameOf(document), watched));
    OpenOnDesktop(QUrl::fromLocalFile(FCopies.back().Path));
    if (watched)
        FWatch.start();
}

TDDokumenty::TCopy TDDokumenty::WriteCopy(const QString &key, const QString &fileName, bool watched)
{
    const QByteArray content = ReadDocumentContent(key);
    QTemporaryDir folder(GetTempSubFolder("Dokumenty") + "/XXXXXX");
    if (!folder.isValid())
        throw EError("Nie można założyć katalogu na kopię dokumentu: " + folder.errorString());
    const QString path = folder.filePath(fileName);
    WriteWhole(path, content);
    // The other program then says that changes would go nowhere.
    QFile::setPermissions(path, watched ? QFile::ReadOwner | QFile::WriteOwner : QFile::ReadOwner);
    folder.setAutoRemove(false);
    return {key, path, QFileInfo(path).lastModified(), DigestOf(content), watched};
}

void TDDokumenty::SaveDocumentAs(const QString &key)
{
    const auto document = DocumentRow(key);
    if ((*document)["Link"]->AsInteger() == skFileLink)
        throw EError("W bazie jest tylko łącze do tego dokumentu: " + (*document)["URL"]->AsString());
    if (QString path = FileNameOf(*document); DBScreenApp->SaveFileDialog(path, {}, "Wszystkie pliki|*"))
        WriteWhole(path, ReadDocumentContent(key));
}

// Taking back

void TDDokumenty::LookAtCopies()
{
    if (!QApplication::activeWindow() || TIdleLock::Locked)
        return;
    for (TCopy &copy : FCopies)
        if (const QFileInfo file(copy.Path); copy.Watched && file.exists() && file.lastModified() != copy.Written)
            OfferToTakeBack(copy); // the timer rests until this returns
}

static QString StoreNextVersion(const QString &key, const QByteArray &content)
{
    const auto former =
        SqlWork->OpenQuery({"SELECT Tabela, Klucz, poleklucz, Nazwa, Link, Rodzaj, typ, doc_opis, dataWaznosci "
                            "FROM dokumenty WHERE GUID = ?",
                            key});
    const TDataSet &row = *former;
    const QString next =
        StoreDocument({row["Tabela"]->AsString(), row["Klucz"]->AsString(), row["poleklucz"]->AsString()},
                      {.Name = row["Nazwa"]->AsString(),
                       .Content = content,
                       .Storage = TStorageKind(row["Link"]->AsInteger()),
                       .Kind = row["Rodzaj"]->AsInteger(),
                       .Family = row["typ"]->AsInteger(),
                       .Description = row["doc_opis"]->AsString(),
                       .Expiry = row["dataWaznosci"]->Value().toDate()});
    // It is of the same type, and for the same eyes.
    SqlWork->ExecSQL(
        {"UPDATE dokumenty n JOIN dokumenty f ON f.GUID = ? SET n.TypBloba = f.TypBloba WHERE n.GUID = ?", key, next});
    SqlWork->ExecSQL({"DELETE FROM crm_usr_links WHERE commisionGUID = ? AND poziom > 0", next});
    SqlWork->ExecSQL({"INSERT INTO crm_usr_links (commisionGUID, osoba, poziom, typ) "
                      "SELECT DISTINCT ?, osoba, GREATEST(poziom, 1), typ FROM crm_usr_links WHERE commisionGUID = ?",
                      next, key});
    return next;
}

void TDDokumenty::OfferToTakeBack(TCopy &copy)
{
    copy.Written = QFileInfo(copy.Path).lastModified();
    copy.Declined = true; // until it is in the database
    if (DigestOf(DocumentOfFile(copy.Path).Content) == copy.Digest) {
        copy.Declined = false;
        return;
    }
    const auto document = DocumentRow(copy.Key);
    if (!MayReplace(*document)) // he had been lent the right
        return DBScreenApp->ShowWarning("Nie masz już prawa zmieniać tego dokumentu. Zmieniony plik: " + copy.Path);
    const QString name = (*document)["Nazwa"]->AsString();
    const TSqlText unchanged("SELECT MD5(IFNULL(dokument, '')) = ? FROM dokumenty WHERE GUID = ? FOR UPDATE",
                             QString(copy.Digest), copy.Key);
    QStringList ways{QString("Zapisz „%1” jako nową wersję").arg(name)};
    if (SqlWork->GetIntegerValue(unchanged))
        ways += "Zastąp dotychczasową wersję";
    else
        ways.first() += " (dotychczasową zmienił w tym czasie ktoś inny)";
    const int way = DBScreenApp->ChooseRadio("Czy zaktualizować dokument w bazie?", ways, -1);
    if (way < 0)
        return;

    const QDateTime written = QFileInfo(copy.Path).lastModified();
    const QByteArray content = DocumentOfFile(copy.Path).Content;
    TSaveScope save(*SqlWork->GetConnection());
    QString key = copy.Key;
    if (way == 1 && SqlWork->GetIntegerValue(unchanged)) {
        WriteDocumentContent(key, content);
        LogDocumentChange({(*document)["Tabela"]->AsString(), (*document)["Klucz"]->AsString()}, name, dcChanged);
    } else {
        key = StoreNextVersion(key, content);
    }
    save.Commit();
    copy = {key, copy.Path, written, DigestOf(content), true};
    AttachmentsChanged({key});
}

// Printouts

static void StorePrintouts(const IDBExtRecord &record, const QStringList &files, TDocumentStatus status)
{
    TSaveScope save(*SqlWork->GetConnection());
    for (const QString &path : files) {
        TNewDocument printout = DocumentOfFile(path);
        printout.Status = status;
        StoreDocument(TDocumentLink::Of(record), printout);
    }
    save.Commit();
}

void TDDokumenty::AttachFiles(const IDBExtRecord &record, const QStringList &files)
{
    StorePrintouts(record, files, dsOrdinary);
}

void TDDokumenty::StorePrintedPdf(const IDBExtRecord &record, const QByteArray &pdf, const QString &fileName,
                                  const QString &description)
{
    StoreDocument(TDocumentLink::Of(record), {.Name = fileName, .Content = pdf, .Description = description});
}

bool TDDokumenty::SendServerMail(const IDBExtRecord &record, const QStringList &files)
{
    static const QHash<QString, QString> actions{
        {"place", "SEND_PLACE"}, {"zmng", "SEND_ZMNG"}, {"opng", "SEND_OPER"}, {"kontrah", "SEND_WYDRUK"}};
    const QString action = actions.value(record.GetTableName().toLower());
    if (action.isEmpty() || record.GetKeyValue().isEmpty())
        throw EError("Uwaga! Ta ścieżka wydruku nie jest obsługiwana! Zgłoś ją do biura Ovra.");
    QString text;
    if (AsksForMailText())
        DBScreenApp->EditMemo(text, "Dodatkowa treść wiadomości");
    TSaveScope save(*SqlWork->GetConnection());
    StorePrintouts(record, files, dsToBeMailed);
    SqlWork->ExecSQL(
        {"CALL com_mailer(?, ?, ?, '', ?, '')", action, record.GetKeyValue(), text, record.GetExtraText()});
    save.Commit();
    DMail->SendQueuedSoon();
    return true;
}

bool PublishForEmployees(const TDocumentLink &link, const QString &person, const QByteArray &content,
                         const QString &fileName)
{
    const bool isReferral = link.Table == u"osoby"; // a person has many
    const QString key = isReferral ? NewGUIDString() : link.Key;
    if (SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM e_doc_ng WHERE src_GUID = ?", key}) &&
        !DBScreenApp->AskYesNo("Ten zapis posiada już plik w portalu pracownika. Czy nadpisać?"))
        return false;
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"DELETE n, p FROM e_doc_ng n LEFT JOIN e_doc_po p ON p.idnNg = n.idn WHERE n.src_GUID = ?", key});
    SqlWork->ExecSQL({"INSERT INTO e_doc_ng SET src_GUID = ?, src_TableName = ?, src_osobaguid = ?, src_userguid = ?, "
                      "src_date = NOW(), `status` = 'PDF', Descr = ?",
                      key, link.Table, person, User->GetUserGUID(),
                      isReferral               ? "Skierowanie na badania lekarskie"
                      : link.Table == u"place" ? "Odcinek PL"
                                               : "Dokument"});
    SqlWork->ExecSQL({"INSERT INTO e_doc_po SET src_GUID = ?, idnNg = LAST_INSERT_ID(), FileName = ?, size = ?, "
                      "`direct` = 'OUT', `MODE` = 'FILE', Content = ?",
                      key, QFileInfo(fileName).fileName(), content.size(), content});
    save.Commit();
    return true;
}
