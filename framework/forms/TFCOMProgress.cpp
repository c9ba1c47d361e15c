#include "TFCOMProgress.h"

#include <QProgressBar>

#include "platform/forms/Signs.h"

/// The picture of what is being done, in a ring that turns while there is life in it.
class TTurningPicture : public QWidget
{
public:
    TTurningPicture()
    {
        setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
        FSince.start();
    }

    void SetIcon(const QIcon &icon)
    {
        FIcon = icon;
        update();
    }

    QSize sizeHint() const override
    {
        const int side = fontMetrics().height() * 3;
        return {side, side};
    }

protected:
    void paintEvent(QPaintEvent *) override
    {
        QPainter painter(this);
        painter.setRenderHint(QPainter::Antialiasing);
        const qreal width = this->width() / 16.0;
        const QRectF ring = QRectF(rect()).adjusted(width, width, -width, -width);
        QColor track = palette().color(QPalette::WindowText);
        track.setAlphaF(0.12F);
        painter.setPen(QPen(track, width));
        painter.drawEllipse(ring);
        // One turn takes a second and a half; Qt counts sixteenths of a degree against the clock.
        painter.setPen(QPen(palette().color(QPalette::Highlight), width, Qt::SolidLine, Qt::RoundCap));
        painter.drawArc(ring, 90 * 16 - int(FSince.elapsed() % 1500 * 360 * 16 / 1500), 80 * 16);
        const int side = int(ring.width() / 2);
        QRect place(0, 0, side, side);
        place.moveCenter(rect().center());
        FIcon.paint(&painter, place);
    }

private:
    QIcon FIcon;
    QElapsedTimer FSince;
};

static QIcon IconOf(TAnimationKind kind)
{
    static const char *const names[] = {
        "folder-open",
        "system-search",
        "network-server",
        "edit-copy",
        "edit-copy",
        "edit-delete",
        "edit-undo",
        "edit-delete",
        "archive-insert",
        "system-users",
        "mail-send",
        "mail-send",
        "preferences-system-time",
    };
    return QIcon::fromTheme(QString::fromLatin1(names[kind]));
}

TFCOMProgress::TFCOMProgress()
    : TFormDialog(QGuiApplication::applicationDisplayName()),
      FTitle(QStringLiteral("Inicjowanie danych aplikacji...  Proszę czekać!")), FPicture(new TTurningPicture),
      FBar(new QProgressBar)
{
    setWindowModality(Qt::ApplicationModal);
    FBar->setRange(0, 2);
    SetForm(Form{Row{Control(FPicture), Column{
                                            Text([this] { return FTitle; }).Heading(),
                                            Control(FBar).Visible([this] { return FBarVisible; }),
                                            Text([this] { return FDescription; }).Lines(2),
                                        }}});
    SetAnimation(akFindComputer);
    FCancel = AddButton(QStringLiteral("&Anuluj"), mrCancel);
    connect(FCancel, &QPushButton::pressed, this, &QDialog::reject); // a key lets go by a timer, and those rest
    // It is often offered when the window is there already, which then keeps its size and place.
    QSizePolicy place = FCancel->sizePolicy();
    place.setRetainSizeWhenHidden(true);
    FCancel->setSizePolicy(place);
    FCancel->hide();
    // The window comes in the middle of typing: what was meant for another one must not stop the work, and waits for
    // it.
    setProperty(Signs::Passing, true);
    FCancel->setDefault(false);
    FCancel->setFocusPolicy(Qt::NoFocus);
    setMinimumWidth(fontMetrics().height() * 26);
    QGuiApplication::setOverrideCursor(Qt::BusyCursor);
}

TFCOMProgress::~TFCOMProgress()
{
    QGuiApplication::restoreOverrideCursor();
}

void TFCOMProgress::SetTitle(const QString &title)
{
    FTitle = title;
    View()->Refresh();
}

bool TFCOMProgress::SetDescription(const QString &text)
{
    if (text == FDescription)
        return false;
    FDescription = text;
    View()->Refresh();
    return true;
}

void TFCOMProgress::SetAnimation(TAnimationKind kind)
{
    FPicture->SetIcon(IconOf(kind));
}

void TFCOMProgress::ShowBar(bool visible)
{
    FBarVisible = visible;
    View()->Refresh();
}

void TFCOMProgress::SetRange(int minimum, int maximum)
{
    FBar->setRange(minimum, maximum);
    SetPosition(minimum);
}

void TFCOMProgress::SetPosition(int position)
{
    const int last = FBar->maximum();
    FBar->setValue(position);
    FBar->setFormat(last ? QStringLiteral(" %1 z %2  (%3 %)").arg(position).arg(last).arg(qint64(position) * 100 / last)
                         : QString());
}

int TFCOMProgress::Position() const
{
    return FBar->value();
}

void TFCOMProgress::SetCancelVisible(bool visible)
{
    FCancelVisible = visible;
    FCancel->setVisible(FCancelVisible || FStop);
}

void TFCOMProgress::OfferCancel(const std::function<void()> &stop)
{
    FStop = stop;
    SetCancelVisible(FCancelVisible);
}

void TFCOMProgress::SetCancelled(bool cancelled)
{
    FCancelled = cancelled;
    FCancel->setEnabled(!cancelled);
}

void TFCOMProgress::done(int result)
{
    Q_UNUSED(result);
    if (!FCancel->isVisible() || FCancelled)
        return;
    SetCancelled(true);
    if (FStop)
        FStop();
}
