#include "TFVerolanHello.h"

#include <QPainterPath>
#include <QProgressBar>
#include <QWindow>

#include "framework/props/JClasses.h"

#include "Sign.h"
#include "TFRLogin.h"

ILoginProvider *LoginProvider = nullptr;

static TFVerolanHello *SplashWindow = nullptr;

void SplashStep(const QString &text)
{
    if (SplashWindow)
        SplashWindow->Step(text);
}

/// The dark side of the window: sign, title, and the way to the main window in four stages.
class TBrandPanel : public QWidget
{
public:
    explicit TBrandPanel(QWidget *owner) : QWidget(owner)
    {
        setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Expanding);
        FOwnPicture.load(QCoreApplication::applicationDirPath() + QStringLiteral("/splash.jpg"));
    }

    void SetStage(int stage)
    {
        FStage = stage;
        update();
    }

    QSize sizeHint() const override { return QSize(20, 25) * fontMetrics().height(); }

protected:
    void paintEvent(QPaintEvent *) override
    {
        QPainter painter(this);
        painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
        DrawGround(painter);
        const qreal line = fontMetrics().height(), margin = 2 * line;
        DrawSign(painter, {margin, margin, 4 * line, 4 * line}, Qt::white);
        DrawTitle(painter, {margin, margin + 5.2 * line, width() - 1.5 * margin, 6 * line});
        for (int stage = 0; stage < 4; ++stage)
            DrawStage(painter, stage, {margin, height() - margin - (5.4 - 1.5 * stage) * line});
    }

private:
    void DrawGround(QPainter &painter) const
    {
        if (!FOwnPicture.isNull()) {
            const QPixmap picture =
                FOwnPicture.scaled(size(), Qt::KeepAspectRatioByExpanding, Qt::SmoothTransformation);
            painter.drawPixmap(0, 0, picture);
            painter.fillRect(rect(), QColor(10, 31, 40, 150));
            return;
        }
        QLinearGradient ground(0, 0, width(), height());
        ground.setColorAt(0, QColor(SignGround).lighter(125));
        ground.setColorAt(1, QColor(SignDepth));
        painter.fillRect(rect(), ground);
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor(255, 255, 255, 12));
        painter.drawPath(Wheel({width() * 1.02, height() * 0.62}, width() * 0.67));
    }

    static QPainterPath Wheel(const QPointF &hub, qreal radius)
    {
        constexpr int teeth = 18;
        QPolygonF edge;
        for (int corner = 0; corner < 4 * teeth; ++corner) {
            const qreal angle = corner * M_PI / 2 / teeth;
            edge += hub + QPointF(std::cos(angle), std::sin(angle)) * radius * (corner % 4 < 2 ? 1 : 1.14);
        }
        QPainterPath wheel;
        wheel.addPolygon(edge);
        wheel.closeSubpath();
        wheel.addEllipse(hub, radius * 0.85, radius * 0.85);
        return wheel;
    }

    void DrawTitle(QPainter &painter, const QRectF &place) const
    {
        QFont title = font();
        title.setPointSizeF(font().pointSizeF() * 1.75);
        painter.setFont(title);
        painter.setPen(Qt::white);
        painter.drawText(place, Qt::TextWordWrap, QGuiApplication::applicationDisplayName());
    }

    void DrawStage(QPainter &painter, int stage, const QPointF &place) const
    {
        static const char *const names[] = {"Inicjacja dostępu", "Rejestracja użytkownika...",
                                            "Tworzenie modułów danych", "Przygotowanie okien aplikacji..."};
        const qreal line = fontMetrics().height(), radius = line * 0.22;
        const QPointF mark(place.x() + radius, place.y() + line / 2);
        const QColor colour = stage == FStage ? QColor(SignLamp) : QColor(255, 255, 255, stage < FStage ? 200 : 90);
        painter.setPen(QPen(colour, line * 0.09));
        painter.setBrush(stage <= FStage ? QBrush(colour) : QBrush());
        painter.drawEllipse(mark, radius, radius);
        painter.setFont(font());
        painter.setPen(stage == FStage ? QColor(Qt::white) : colour);
        painter.drawText(QRectF(place.x() + line, place.y(), width() - place.x() - line, line), Qt::AlignVCenter,
                         QString::fromUtf8(names[stage]));
    }

    int FStage = 0;
    QPixmap FOwnPicture;
};

TFVerolanHello::TFVerolanHello()
    : FBrand(new TBrandPanel(this)), FPages(new QStackedWidget(this)), FLogin(new TFRLogin(this)),
      FStage(new QLabel(this)), FStep(new QLabel(this)), FBar(new QProgressBar(this))
{
    setWindowTitle(QStringLiteral("Verolan inicjowanie systemu..."));
    if (!QCoreApplication::arguments().contains(u"-linux", Qt::CaseInsensitive))
        setWindowFlag(Qt::FramelessWindowHint);

    auto *const progress = new QWidget(this);
    auto *const texts = new QVBoxLayout(progress);
    texts->addStretch();
    texts->addWidget(FStage);
    texts->addWidget(FStep);
    texts->addWidget(FBar);
    FBar->setTextVisible(false);
    FBar->setRange(0, 75);
    FPages->addWidget(progress);
    FPages->addWidget(FLogin);

    auto *const sides = new QHBoxLayout(this);
    sides->setContentsMargins(0, 0, 0, 0);
    sides->addWidget(FBrand);
    sides->addWidget(FPages, 1);
    FollowFont();
    SplashWindow = this;
    LoginProvider = this;
}

TFVerolanHello::~TFVerolanHello()
{
    SplashWindow = nullptr;
    LoginProvider = nullptr;
}

void TFVerolanHello::SetStage(int stage)
{
    static const char *const infos[] = {"START systemu", "Logowanie do systemu \"Verolan\"...",
                                        "Tworzone są moduły do przetwarzania danych...",
                                        "Tworzone są okna aplikacji..."};
    FPages->setCurrentIndex(0);
    FBrand->SetStage(stage);
    FStage->setText(QString::fromUtf8(infos[stage]));
    show();
    Paint();
}

void TFVerolanHello::Step(const QString &text)
{
    FStep->setText(text);
    FBar->setValue(FBar->value() + 1);
    Paint();
}

void TFVerolanHello::Paint()
{
    DBScreenApp->ProcessMessages();
}

bool TFVerolanHello::AskCredentials(const QString &database, TCredentials &credentials)
{
    FPages->setCurrentWidget(FLogin);
    const bool given = FLogin->WaitForAnswer(database, credentials);
    Paint();
    return given;
}

void TFVerolanHello::ShowRemindButton(const std::function<QString(const QString &login)> &remind)
{
    FLogin->ShowRemindButton(remind);
}

void TFVerolanHello::reject()
{
    FLogin->Cancel();
}

void TFVerolanHello::mousePressEvent(QMouseEvent *event)
{
    if (event->button() == Qt::LeftButton && windowHandle())
        windowHandle()->startSystemMove();
}

void TFVerolanHello::changeEvent(QEvent *event)
{
    QDialog::changeEvent(event);
    if (event->type() == QEvent::FontChange)
        FollowFont();
}

void TFVerolanHello::FollowFont()
{
    const int line = fontMetrics().height();
    for (int page = 0; page < FPages->count(); ++page)
        FPages->widget(page)->layout()->setContentsMargins(line * 2, line * 2, line * 2, line * 2);
    setFixedSize((QSize(46, 25) * line).boundedTo(screen()->availableSize()));
    move(screen()->availableGeometry().center() - rect().center()); // messages stand over it: it must know where it is
}
