#pragma once

#include <QCache>
#include <QHash>
#include <QImage>
#include <QStringList>

#include <memory>
#include <vector>

#include "TReportObjects.h"

class QPainter;
class QTemporaryFile;

/// A look together with the name of the template's object that printed with it.
struct TPrintedLook : TTextLook
{
    QString Object;
    bool operator==(const TPrintedLook &) const = default;
};

/// One thing on a finished page. Places are in 1/96 inch from the corner of the sheet.
struct TPageItem
{
    enum class TKind : quint8 { Text, Line, Picture, Drawing };

    TKind Kind = TKind::Text;
    int Look = -1;
    float X = 0, Y = 0, Width = 0, Height = 0;
    QString Text;
    int Picture = -1;
    QByteArray Drawing; // a QPicture in 1/96 inch

    float Right() const { return X + Width; }
    float Bottom() const { return Y + Height; }
};

struct TPreparedPage
{
    float Width = 0, Height = 0; // of the sheet
    float Scale = 1;             // of everything on it, places included
    int Bin = -1;
    std::vector<TPageItem> Items;
};

/// Values that are known only when a page, or all of them, are finished: one character in a text stands for each.
enum class TLateValue { Page, PageInAll, TotalPages, TotalPagesInAll };
QChar LateMark(TLateValue value);

/// A printout as it comes out of a template: complete in itself, whatever becomes of the data it was made from. The
/// pages lie in a temporary file that nobody else can read, and are read one at a time.
class TPreparedPages
{
public:
    TPreparedPages();
    ~TPreparedPages();

    QString Title;
    /// What went wrong without stopping the printout: names that nobody knows, pictures that are not there.
    QStringList Problems;

    int PageCount() const { return int(FPages.size()); }
    TPreparedPage Page(int index) const;
    /// In 1/96 inch.
    QSizeF PageSize(int index) const { return FPages[index].Size; }
    int Bin(int index) const { return FPages[index].Bin; }
    const TPrintedLook &Look(int index) const { return FLooks[index]; }
    QByteArray PictureBytes(int index) const;
    QImage Picture(int index) const;

    /// Draws a page; the painter's unit is 1/96 inch.
    void Paint(QPainter &painter, int index) const;
    void Paint(QPainter &painter, const TPreparedPage &page) const;
    QImage ToImage(int index, double dotsPerInch) const;

    // How the engine fills it.
    int AddLook(const TPrintedLook &look);
    int AddPicture(const QByteArray &bytes);
    void AddPage(const TPreparedPage &page);
    /// Page numbers start again with the next page.
    void BeginDocument() { FNewDocument = true, FComplete = false; }
    void Complete() { FComplete = true; }
    /// Takes over the finished pages of another printout; their numbers stay.
    void Add(const TPreparedPages &other);
    /// The number of the page that will be added next, as the document counts.
    int NextNumber() const { return FNewDocument ? 1 : FDocumentPages.back() + 1; }

private:
    struct TPlace
    {
        qint64 Offset, Length;
        QSizeF Size;
        float Scale;
        int Bin;
        int Document;
        int Number; // in the document
    };
    qint64 Append(const QByteArray &bytes);
    QByteArray Read(qint64 offset, qint64 length) const;
    void FillIn(QString &text, const TPlace &place) const;

    std::unique_ptr<QTemporaryFile> FFile;
    std::vector<TPlace> FPages;
    std::vector<int> FDocumentPages;
    std::vector<TPrintedLook> FLooks;
    QMultiHash<size_t, int> FLookPlaces;
    QHash<QByteArray, int> FPictureDigests;
    std::vector<std::pair<qint64, qint64>> FPictures; // offset and length
    mutable QCache<int, QImage> FImages;
    bool FNewDocument = true;
    bool FComplete = false;
};
