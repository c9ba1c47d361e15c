#include "TPrintViewer.h"

#include "TPrintProgress.h"
#include "framework/editors/TTranslateEditorForm.h"
#include "framework/props/Files.h"
#include "framework/props/JClasses.h"
#include "platform/data/TSQLConnection.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/WindowSize.h"
#include "platform/reports/ReportExport.h"
#include "platform/reports/ReportPrinting.h"
#include "platform/reports/TReport.h"
#include "platform/reports/TReportPreview.h"

namespace {

struct TZoomKind
{
    const char *Text;
    TReportPreview::TZoom Zoom;
    int Percent;
};
constexpr TZoomKind Zooms[] = {
    {"cała strona", TReportPreview::WholePage, 100}, {"szerokość strony", TReportPreview::PageWidth, 100},
    {"100%", TReportPreview::Percent, 100},          {"125%", TReportPreview::Percent, 125},
    {"150%", TReportPreview::Percent, 150},          {"175%", TReportPreview::Percent, 175},
    {"200%", TReportPreview::Percent, 200}};

} // namespace

TPrintViewer::TPrintViewer(const QString &printer)
    : QDialog(QApplication::activeWindow()), FPrinter(printer), FBar(new QToolBar), FPreview(new TReportPreview),
      FZoom(new QComboBox), FSought(new QLineEdit), FPage(new QLabel)
{
    setObjectName("TPrintViewer");
    setWindowTitle("Podgląd wydruku ...");
    setWindowFlag(Qt::WindowMaximizeButtonHint);
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->setSpacing(0);
    column->addWidget(FBar);
    column->addWidget(FPreview, 1);
    AddActions();
    resize((QSize(70, 45) * fontMetrics().height()).boundedTo(LargestSize(this)));
    RestoreWindowSize(this);
    FPreview->setFocus();
    connect(FPreview, &TReportPreview::PageChanged, this, &TPrintViewer::ShowPage);
    connect(FPreview, &TReportPreview::ObjectClicked, this,
            [this](const QString &object, const QString &text, Qt::MouseButton button) {
                if (button == Qt::RightButton && !text.isEmpty())
                    TApplication::Safely([&] { ShowObject(object, text); });
            });
}

QAction *TPrintViewer::Add(const QString &text, const char *icon, const QKeySequence &key,
                           void (TPrintViewer::*action)())
{
    QAction *const result = FBar->addAction(QIcon::fromTheme(icon), text);
    result->setShortcut(key);
    result->setToolTip(QString(text).remove('&') + " (" + key.toString(QKeySequence::NativeText) + ")");
    connect(result, &QAction::triggered, this, [this, action] { TApplication::Safely([&] { (this->*action)(); }); });
    return result;
}

void TPrintViewer::AddActions()
{
    FWhenReady = {
        Add("&Drukuj", "document-print", QKeySequence("Ctrl+P"), &TPrintViewer::Print),
        Add("Z&achowaj aktualny raport", "document-save", QKeySequence("Ctrl+S"), &TPrintViewer::Save),
        Add("Drukuj do pliku JPG", "image-x-generic", QKeySequence("Ctrl+Shift+P"), &TPrintViewer::SavePictures)};
    FBar->widgetForAction(FWhenReady[0])->setProperty("toolButtonStyle", Qt::ToolButtonTextBesideIcon);
    FBar->addSeparator();
    Add("Poprzednia strona", "go-up", QKeySequence("Ctrl+PgUp"), &TPrintViewer::PreviousPage);
    FBar->addWidget(FPage);
    Add("Następna strona", "go-down", QKeySequence("Ctrl+PgDown"), &TPrintViewer::NextPage);
    FBar->addSeparator();
    Add("Lupa -", "zoom-out", QKeySequence("Ctrl+-"), &TPrintViewer::Reduce);
    AddZoom();
    Add("Lupa +", "zoom-in", QKeySequence("Ctrl++"), &TPrintViewer::Enlarge);
    AddSearch();
    for (QAction *const action : std::as_const(FWhenReady))
        action->setEnabled(false);
}

void TPrintViewer::AddZoom()
{
    for (const TZoomKind &zoom : Zooms)
        FZoom->addItem(QString::fromUtf8(zoom.Text));
    FZoom->setCurrentIndex(1);
    FZoom->setToolTip("Powiększenie ...");
    FZoom->setFocusPolicy(Qt::ClickFocus);
    FBar->addWidget(FZoom);
    connect(FZoom, &QComboBox::activated, this, [this](int kind) {
        FPreview->SetZoom(Zooms[kind].Zoom, Zooms[kind].Percent);
        FPreview->setFocus();
    });
    connect(FPreview, &TReportPreview::ZoomChanged, this, [this] {
        const auto shown = std::find_if(std::begin(Zooms), std::end(Zooms), [this](const TZoomKind &zoom) {
            return zoom.Zoom == FPreview->Zoom() &&
                   (zoom.Zoom != TReportPreview::Percent || zoom.Percent == FPreview->ZoomPercent());
        });
        FZoom->setCurrentIndex(shown == std::end(Zooms) ? -1 : int(shown - Zooms));
    });
}

void TPrintViewer::AddSearch()
{
    FSought->setPlaceholderText("Szukaj (Ctrl+F)");
    FSought->setClearButtonEnabled(true);
    FSought->setMaximumWidth(fontMetrics().averageCharWidth() * 30);
    FBar->addWidget(FSought);
    const auto find = [this] {
        if (!FSought->text().isEmpty() && !FPreview->Find(FSought->text()))
            QApplication::beep();
    };
    connect(FSought, &QLineEdit::returnPressed, this, find);
    connect(new QShortcut(QKeySequence("F3"), this), &QShortcut::activated, this, find);
    connect(new QShortcut(QKeySequence("Ctrl+F"), this), &QShortcut::activated, this, [this] {
        FSought->setFocus();
        FSought->selectAll();
    });
}

bool TPrintViewer::Show(TReport &report, const std::function<void()> &fill)
{
    TSaveScope::CheckMayAsk(windowTitle());
    std::exception_ptr failure;
    setCursor(Qt::BusyCursor);
    QTimer::singleShot(0, this, [&] {
        const auto ready = qScopeGuard([this] { unsetCursor(); });
        try {
            if (!FPreview->Prepare(report, fill))
                return done(mrCancel);
            Ready();
        } catch (...) {
            failure = std::current_exception();
            done(mrCancel);
        }
    });
    exec();
    if (failure)
        std::rethrow_exception(failure);
    return FPreview->Pages() && FPreview->Pages()->PageCount() > 0;
}

bool TPrintViewer::Show(const std::shared_ptr<TPreparedPages> &pages)
{
    TSaveScope::CheckMayAsk(windowTitle());
    FPreview->SetPages(pages);
    Ready();
    exec();
    return pages->PageCount() > 0;
}

void TPrintViewer::Ready()
{
    const auto pages = FPreview->Pages();
    if (pages && !pages->Title.isEmpty())
        setWindowTitle(QString("Podgląd \"%1\"").arg(pages->Title));
    for (QAction *const action : std::as_const(FWhenReady))
        action->setEnabled(pages && pages->PageCount() > 0);
}

/// Which object of the template printed a text, for those who change templates; and the text in other languages.
void TPrintViewer::ShowObject(const QString &object, const QString &text)
{
    constexpr int recognised = 20;
    QStringList choices{"Właściwości"};
    if (AppLanguages->GetDataSet())
        choices += {"Tłumaczenie", "Wszystkie tłumaczenia..."};
    const QString caption = QString("Pole raportu: \"%1\"...").arg(text.left(recognised).simplified());
    const int choice = choices.size() > 1 ? DBScreenApp->ChooseRadio(caption, choices) : 0;
    if (choice == 0)
        DBScreenApp->ShowInfo(
            QString("Właściwości pola raportu...\n\nNazwa kodowa: «%1»\n\nZawartość:\n%2").arg(object, text));
    else if (choice > 0)
        EditTranslations(choice == 1 ? "New" : "Browse", text);
}

/// Pages are still being made: first that has to end, then the window closes.
void TPrintViewer::reject()
{
    if (FPreview->IsPreparing()) {
        if (DBScreenApp->AskYesNo("Zatrzymać generowanie podglądu?"))
            FPreview->Cancel();
        return;
    }
    StoreWindowSize(this);
    QDialog::reject();
}

void TPrintViewer::ShowPage()
{
    const int count = FPreview->Pages() ? FPreview->Pages()->PageCount() : 0;
    FPage->setText(QString(" Strona %1 z %2 ").arg(FPreview->CurrentPage()).arg(count));
}

void TPrintViewer::NextPage()
{
    FPreview->SetCurrentPage(FPreview->CurrentPage() + 1);
}

void TPrintViewer::PreviousPage()
{
    FPreview->SetCurrentPage(FPreview->CurrentPage() - 1);
}

constexpr int ZoomStep = 25; // per cent

void TPrintViewer::Enlarge()
{
    FPreview->SetZoom(TReportPreview::Percent, (FPreview->ZoomPercent() / ZoomStep + 1) * ZoomStep);
}

void TPrintViewer::Reduce()
{
    FPreview->SetZoom(TReportPreview::Percent, (FPreview->ZoomPercent() - 1) / ZoomStep * ZoomStep);
}

void TPrintViewer::Print()
{
    TPrintOptions options;
    options.Printer = FPrinter;
    if (!AskPrintOptions(*FPreview->Pages(), options))
        return;
    TPrintProgress progress("Drukowanie...");
    options.OnProgress = progress.TellPages("Drukuje stronę");
    PrintPages(*FPreview->Pages(), options);
    ++FPrinted;
}

QString TPrintViewer::FileNameFor(const QString &ending) const
{
    return SanitizeFileName(QString(FPreview->Pages()->Title).replace('/', '_')) + ending;
}

void TPrintViewer::Save()
{
    QString name = FileNameFor(".pdf");
    if (!DBScreenApp->SaveFileDialog(name, "pdf", "Dokumenty PDF|*.pdf|Pliki HTML|*.html|Dokumenty RTF|*.rtf"))
        return;
    const QString ending = QFileInfo(name).suffix().toLower();
    const auto write = ending.startsWith("htm") ? ExportHtml : ending == "rtf" ? ExportRtf : nullptr;
    TPrintProgress progress("Zapis do pliku");
    const TExportOptions options{.Pages = {}, .OnProgress = progress.TellPages("Strona")};
    write ? write(*FPreview->Pages(), name, options) : ExportPdf(*FPreview->Pages(), name, options);
    FFiles += name;
}

void TPrintViewer::SavePictures()
{
    QString name = FileNameFor(".jpg");
    if (!DBScreenApp->SaveFileDialog(name, "jpg", "Obrazy JPG|*.jpg"))
        return;
    TPrintProgress progress("Zapis do pliku");
    constexpr int sharp = 150; // dots per inch
    FFiles +=
        ExportPictures(*FPreview->Pages(), name, sharp, {.Pages = {}, .OnProgress = progress.TellPages("Strona")});
}
