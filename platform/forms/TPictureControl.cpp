#include "TPictureControl.h"

#include <QFileDialog>
#include <QSaveFile>

#include "platform/data/EError.h"

#include "TApplication.h"

/// Draws the picture; says what can be done while there is none.
class TPictureControl::TFrame : public QFrame
{
public:
    TFrame(QWidget *owner, int characters, int lines) : QFrame(owner), FCharacters(characters), FLines(lines)
    {
        setFrameStyle(QFrame::StyledPanel | QFrame::Sunken);
        setFocusPolicy(Qt::StrongFocus);
        setAcceptDrops(true);
        setContextMenuPolicy(Qt::CustomContextMenu);
    }

    QPixmap Picture;
    bool CanChange = true;
    std::function<void(const QMimeData *data)> Dropped;

    QSize sizeHint() const override
    {
        return {fontMetrics().averageCharWidth() * FCharacters, fontMetrics().lineSpacing() * FLines};
    }
    QSize minimumSizeHint() const override { return sizeHint() / 2; }

protected:
    void paintEvent(QPaintEvent *event) override
    {
        QFrame::paintEvent(event);
        QPainter painter(this);
        const QRect room = contentsRect().adjusted(2, 2, -2, -2);
        if (Picture.isNull()) {
            painter.setPen(palette().color(QPalette::PlaceholderText));
            const QString hint = CanChange ? QStringLiteral("Upuść tu zdjęcie\nalbo naciśnij Enter") : QString();
            painter.drawText(room, Qt::AlignCenter | Qt::TextWordWrap, hint);
        } else {
            const QSize size = Picture.size().scaled(room.size().boundedTo(Picture.size()), Qt::KeepAspectRatio);
            painter.setRenderHint(QPainter::SmoothPixmapTransform);
            painter.drawPixmap(QStyle::alignedRect(layoutDirection(), Qt::AlignCenter, size, room), Picture);
        }
        if (hasFocus()) {
            QStyleOptionFocusRect option;
            option.initFrom(this);
            option.rect = room;
            style()->drawPrimitive(QStyle::PE_FrameFocusRect, &option, &painter, this);
        }
    }
    void dragEnterEvent(QDragEnterEvent *event) override
    {
        if (CanChange && (event->mimeData()->hasImage() || event->mimeData()->hasUrls()))
            event->acceptProposedAction();
    }
    void dropEvent(QDropEvent *event) override { Dropped(event->mimeData()); }

private:
    int FCharacters, FLines;
};

TPictureControl::TPictureControl(const TElementProps &field, QWidget *owner)
    : TFormControl(new TFrame(owner, field.Width > 0 ? field.Width : 30, field.Lines > 0 ? field.Lines : 10))
{
    FFrame = static_cast<TFrame *>(Widget());
    FFrame->Dropped = [this](const QMimeData *data) { TApplication::Safely([&] { Paste(data); }); };
    connect(FFrame, &QWidget::customContextMenuRequested, this, [this](QPoint place) { OpenMenu(place); });
    const auto key = [this](const QKeySequence &keys, void (TPictureControl::*action)()) {
        auto *const shortcut = new QShortcut(keys, FFrame, nullptr, nullptr, Qt::WidgetShortcut);
        connect(shortcut, &QShortcut::activated, this, [this, action] {
            if (FCanChange)
                TApplication::Safely([this, action] { (this->*action)(); });
        });
    };
    key(Qt::Key_Return, &TPictureControl::Load);
    key(QKeySequence::Paste, &TPictureControl::PasteClipboard);
    key(QKeySequence::Delete, &TPictureControl::Clear);
}

void TPictureControl::Show(const TFormValue &value)
{
    const QByteArray picture = value.Value().toByteArray();
    if (picture == FPicture)
        return;
    FPicture = picture;
    FFrame->Picture.loadFromData(picture);
    if (picture.isEmpty())
        FFrame->Picture = {};
    FFrame->update();
}

void TPictureControl::Take(TFormValue &value)
{
    value.SetValue(FPicture.isEmpty() ? QVariant() : QVariant(FPicture));
}

void TPictureControl::Allow(bool enabled, bool change)
{
    FFrame->setEnabled(enabled);
    FCanChange = FFrame->CanChange = change;
}

void TPictureControl::Change(const QByteArray &picture)
{
    QPixmap seen;
    if (!picture.isEmpty() && !seen.loadFromData(picture))
        throw EError(QStringLiteral("To nie jest zdjęcie, które program potrafi pokazać."));
    FPicture = picture;
    FFrame->Picture = seen;
    FFrame->update();
    Chosen();
}

static QByteArray ReadFile(const QString &name)
{
    QFile file(name);
    if (!file.open(QIODevice::ReadOnly))
        throw EError(QStringLiteral("Nie można odczytać pliku „%1”: %2").arg(name, file.errorString()));
    return file.readAll();
}

void TPictureControl::Load()
{
    const QString name = QFileDialog::getOpenFileName(FFrame, QStringLiteral("Zdjęcie"), {},
                                                      QStringLiteral("Zdjęcia (*.png *.jpg *.jpeg *.bmp *.gif *.svg)"));
    if (!name.isEmpty())
        Change(ReadFile(name));
}

void TPictureControl::Save() const
{
    const QString name = QFileDialog::getSaveFileName(FFrame, QStringLiteral("Zapisz zdjęcie"));
    if (name.isEmpty())
        return;
    QSaveFile file(name);
    if (!file.open(QIODevice::WriteOnly) || file.write(FPicture) != FPicture.size() || !file.commit())
        throw EError(QStringLiteral("Nie można zapisać pliku „%1”: %2").arg(name, file.errorString()));
}

void TPictureControl::Paste(const QMimeData *data)
{
    if (data->hasUrls() && data->urls().first().isLocalFile())
        return Change(ReadFile(data->urls().first().toLocalFile()));
    const auto picture = data->imageData().value<QImage>();
    if (picture.isNull())
        return;
    QByteArray bytes;
    QBuffer buffer(&bytes);
    picture.save(&buffer, "PNG");
    Change(bytes);
}

void TPictureControl::PasteClipboard()
{
    Paste(QGuiApplication::clipboard()->mimeData());
}

void TPictureControl::OpenMenu(const QPoint &place)
{
    QMenu menu;
    const auto add = [&](const char *icon, const char *text, bool enabled, const std::function<void()> &action) {
        QAction *const item = menu.addAction(QIcon::fromTheme(QString::fromLatin1(icon)), QString::fromUtf8(text));
        item->setEnabled(enabled);
        connect(item, &QAction::triggered, this, [action] { TApplication::Safely(action); });
    };
    add("document-open", "&Wczytaj z pliku...", FCanChange, [this] { Load(); });
    add("edit-paste", "Wk&lej", FCanChange, [this] { PasteClipboard(); });
    add("document-save-as", "&Zapisz do pliku...", !FPicture.isEmpty(), [this] { Save(); });
    add("edit-delete", "&Usuń", FCanChange && !FPicture.isEmpty(), [this] { Clear(); });
    menu.exec(FFrame->mapToGlobal(place));
}
