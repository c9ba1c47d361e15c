#pragma once

#include <QDate>
#include <QVariant>

#include "platform/data/TSqlText.h"

class IDBExtRecord;
class TDataSet;

// The store of documents: files, links and notes that belong to a record of any table. Nothing here needs a window, and
// what writes joins the save that is going on.

/// The record that documents belong to. Without a key it stands for all records, or for none.
struct TDocumentLink
{
    QString Table, Key, KeyField = "GUID";

    static TDocumentLink Of(const IDBExtRecord &record);
    /// As places hand it on: see masterdata/C_Attachments.h.
    static TDocumentLink OfContext(const QVariant &context);
    QVariantMap AsContext() const { return {{"Tabela", Table}, {"Klucz", Key}}; }
    /// What people call the record; empty for a table without a place.
    QString Caption() const;
};

enum TStorageKind { skFileLink, skStoredFile, skNote, skMail };
enum TDocumentStatus { dsToBeMailed = -10, dsPrintout = -1, dsOrdinary = 0 };
/// Forms whose versions are counted over the whole record.
constexpr int FormFamily = 2;

struct TNewDocument
{
    QString Name;
    QByteArray Content;
    TStorageKind Storage = skStoredFile;
    QString Url; // of a link
    int Kind = 1, Family = 0, Status = dsOrdinary;
    QString Description;
    QDate Expiry;
};

// Rights
inline constexpr char AttachmentsRight[] = "Zalaczniki";
inline constexpr char NoRightToAttachments[] = "Brak uprawnienia do tej operacji na załącznikach.";
enum TDocumentAction { daSee, daEdit, daAdd, daDelete };
bool MayWithDocumentsOf(const QString &table, TDocumentAction action);
/// Whether the user may delete the document of this row of dokumenty. Who has added it may also delete it.
bool MayDeleteDocument(const TDataSet &document);
/// Holds for the rows of dokumenty, by that name in the SELECT, that are linked to the user and whose record he may
/// see.
TSqlText VisibleAttachments(const QString &alias);
/// Holds for those of which he is the creator, responsible or an owner: he may replace them and say who sees them.
TSqlText OwnAttachments(const QString &alias);

/// One that has the name of another of the record is its next version. Answers the key.
QString StoreDocument(const TDocumentLink &link, const TNewDocument &document);
/// The file under its name; one that cannot be read raises.
TNewDocument DocumentOfFile(const QString &path);
/// A note, or a mail when it begins like one, named by its first line.
TNewDocument DocumentOfText(const QString &text);
QByteArray ReadDocumentContent(const QString &key);
void WriteDocumentContent(const QString &key, const QByteArray &content);

// For the shell that writes the row itself
/// A type is added for an ending that has none yet.
int GetBlobTypeForExt(const QString &extension);
/// The ending by which a file or an address is typed, with its point.
QString ExtensionOf(const QString &nameOrAddress);
/// Fit to be a file's name, and nothing more: no folder.
QString CleanFileName(const QString &name);
int NextDocumentVersion(const TDocumentLink &link, const QString &name, int family = 0);
/// Gives a new document its persons.
void LinkNewDocument(const TDocumentLink &link, const QString &key);
enum TDocumentChange { dcAdded = 2, dcChanged = 3, dcDeleted = 4 };
/// In the activity log, and in the history of an event.
void LogDocumentChange(const TDocumentLink &link, const QString &name, TDocumentChange change);
