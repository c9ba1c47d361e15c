#include "TPreparedPages.h"

#include <QCryptographicHash>
#include <QTemporaryFile>

#include "EReportError.h"
#include "PagePainter.h"

namespace {

constexpr int ImageCacheMegabytes = 64;
constexpr char16_t FirstLateMark = 0xFDD0; // these four are no characters, so no text can hold them

QDataStream &operator<<(QDataStream &stream, const TPageItem &item)
{
    stream << quint8(item.Kind) << item.Look << item.X << item.Y << item.Width << item.Height;
    switch (item.Kind) {
    case TPageItem::TKind::Text:
        return stream << item.Text;
    case TPageItem::TKind::Line:
        return stream;
    case TPageItem::TKind::Picture:
        return stream << item.Picture;
    case TPageItem::TKind::Drawing:
        return stream << item.Drawing << item.Text;
    }
    return stream;
}

QDataStream &operator>>(QDataStream &stream, TPageItem &item)
{
    quint8 kind = 0;
    stream >> kind >> item.Look >> item.X >> item.Y >> item.Width >> item.Height;
    item.Kind = TPageItem::TKind(kind);
    switch (item.Kind) {
    case TPageItem::TKind::Text:
        return stream >> item.Text;
    case TPageItem::TKind::Line:
        return stream;
    case TPageItem::TKind::Picture:
        return stream >> item.Picture;
    case TPageItem::TKind::Drawing:
        return stream >> item.Drawing >> item.Text;
    }
    return stream;
}

/// Only this process reads what it writes, so bytes stay in the machine's order.
void Prepare(QDataStream &stream)
{
    stream.setByteOrder(QDataStream::ByteOrder(QSysInfo::ByteOrder));
    stream.setFloatingPointPrecision(QDataStream::SinglePrecision);
}

} // namespace

QChar LateMark(TLateValue value)
{
    return QChar(char16_t(FirstLateMark + int(value)));
}

TPreparedPages::TPreparedPages() : FFile(std::make_unique<QTemporaryFile>()), FImages(ImageCacheMegabytes) {}

TPreparedPages::~TPreparedPages() = default;

qint64 TPreparedPages::Append(const QByteArray &bytes)
{
    if (!FFile->isOpen() && !FFile->open())
        throw EReportError(
            QStringLiteral("Nie można utworzyć pliku tymczasowego wydruku: %1").arg(FFile->errorString()));
    const qint64 offset = FFile->size();
    if (!FFile->seek(offset) || FFile->write(bytes) != bytes.size() || !FFile->flush())
        throw EReportError(QStringLiteral("Nie można zapisać stron wydruku w folderze %1. Być może brakuje miejsca na "
                                          "dysku.\n%2")
                               .arg(QDir::toNativeSeparators(QDir::tempPath()), FFile->errorString()));
    return offset;
}

QByteArray TPreparedPages::Read(qint64 offset, qint64 length) const
{
    FFile->seek(offset);
    QByteArray bytes = FFile->read(length);
    if (bytes.size() != length)
        throw EReportError(QStringLiteral("Nie można odczytać stron wydruku: %1").arg(FFile->errorString()));
    return bytes;
}

int TPreparedPages::AddLook(const TPrintedLook &look)
{
    const size_t key = qHashMulti(0, look.Object, look.FontSize, look.Bold, look.TextColor.rgba(), look.Color.rgba(),
                                  int(look.Frame), int(look.HAlign));
    for (auto [at, end] = FLookPlaces.equal_range(key); at != end; ++at)
        if (FLooks[*at] == look)
            return *at;
    FLooks.push_back(look);
    FLookPlaces.insert(key, int(FLooks.size()) - 1);
    return int(FLooks.size()) - 1;
}

int TPreparedPages::AddPicture(const QByteArray &bytes)
{
    const QByteArray digest = QCryptographicHash::hash(bytes, QCryptographicHash::Sha1);
    if (const auto known = FPictureDigests.constFind(digest); known != FPictureDigests.cend())
        return *known;
    FPictures.emplace_back(Append(bytes), bytes.size());
    const int index = int(FPictures.size()) - 1;
    FPictureDigests.insert(digest, index);
    return index;
}

void TPreparedPages::AddPage(const TPreparedPage &page)
{
    QByteArray bytes;
    bytes.reserve(qsizetype(page.Items.size()) * 64);
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    Prepare(stream);
    for (const TPageItem &item : page.Items)
        stream << item;

    if (std::exchange(FNewDocument, false))
        FDocumentPages.push_back(0);
    const int document = int(FDocumentPages.size()) - 1;
    const qint64 offset = Append(bytes);
    FPages.push_back({offset, bytes.size(), QSizeF(page.Width, page.Height), page.Scale, page.Bin, document,
                      ++FDocumentPages[document]});
}

void TPreparedPages::Add(const TPreparedPages &other)
{
    BeginDocument();
    for (int index = 0; index < other.PageCount(); ++index) {
        TPreparedPage page = other.Page(index);
        for (TPageItem &item : page.Items) {
            if (item.Look >= 0)
                item.Look = AddLook(other.Look(item.Look));
            if (item.Picture >= 0)
                item.Picture = AddPicture(other.PictureBytes(item.Picture));
        }
        AddPage(page);
    }
    Problems += other.Problems;
}

TPreparedPage TPreparedPages::Page(int index) const
{
    const TPlace &place = FPages[index];
    TPreparedPage page{float(place.Size.width()), float(place.Size.height()), place.Scale, place.Bin, {}};
    const QByteArray bytes = Read(place.Offset, place.Length);
    QDataStream stream(bytes);
    Prepare(stream);
    while (!stream.atEnd()) {
        TPageItem &item = page.Items.emplace_back();
        stream >> item;
        FillIn(item.Text, place);
    }
    return page;
}

void TPreparedPages::FillIn(QString &text, const TPlace &place) const
{
    const auto isLate = [](QChar c) { return c.unicode() >= FirstLateMark && c.unicode() < FirstLateMark + 4; };
    if (std::none_of(text.cbegin(), text.cend(), isLate))
        return;
    // Until the last page is there a total is only a beginning.
    const auto total = [this](int pages) { return FComplete ? QString::number(pages) : QStringLiteral("…"); };
    text.replace(LateMark(TLateValue::Page), QString::number(place.Number));
    text.replace(LateMark(TLateValue::PageInAll), QString::number(&place - FPages.data() + 1));
    text.replace(LateMark(TLateValue::TotalPages), total(FDocumentPages[place.Document]));
    text.replace(LateMark(TLateValue::TotalPagesInAll), total(PageCount()));
}

QByteArray TPreparedPages::PictureBytes(int index) const
{
    return Read(FPictures[index].first, FPictures[index].second);
}

QImage TPreparedPages::Picture(int index) const
{
    // The same QImage every time: a PDF then holds it once.
    if (const QImage *known = FImages.object(index))
        return *known;
    QImage image = ReadPicture(PictureBytes(index));
    FImages.insert(index, new QImage(image), 1 + int(image.sizeInBytes() >> 20));
    return image;
}

void TPreparedPages::Paint(QPainter &painter, int index) const
{
    Paint(painter, Page(index));
}

void TPreparedPages::Paint(QPainter &painter, const TPreparedPage &page) const
{
    TPagePainter(*this, painter).Paint(page);
}

QImage TPreparedPages::ToImage(int index, double dotsPerInch) const
{
    const double scale = dotsPerInch / 96;
    QImage image((PageSize(index) * scale).toSize(), QImage::Format_RGB32);
    if (image.isNull())
        throw EReportError(QStringLiteral("Zabrakło pamięci na obraz strony."));
    image.fill(Qt::white);
    image.setDotsPerMeterX(qRound(dotsPerInch / 0.0254));
    image.setDotsPerMeterY(qRound(dotsPerInch / 0.0254));
    QPainter painter(&image);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing | QPainter::SmoothPixmapTransform);
    painter.scale(scale, scale);
    Paint(painter, index);
    return image;
}
