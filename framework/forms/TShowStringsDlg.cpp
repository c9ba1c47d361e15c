#include "TShowStringsDlg.h"

#include <QFontDatabase>
#include <QPrintDialog>
#include <QPrinter>
#include <QTextBrowser>
#include <QTextEdit>

TShowStringsDlg::TShowStringsDlg(const QString &caption, const QString &text, TTextKind kind)
    : TFormDialog(caption), FText(new QTextBrowser)
{
    setObjectName(QStringLiteral("TShowStringsDlg"));
    FText->setOpenExternalLinks(true);
    if (kind == HTML) {
        // Its authors end lines as in a plain text.
        QString page = text;
        FText->setHtml(
            page.replace(QLatin1Char('\n'), QLatin1Char(' ')).replace(QLatin1Char('\r'), QLatin1String("<br>")));
    } else {
        QFont type = QFontDatabase::systemFont(QFontDatabase::FixedFont);
        type.setPointSizeF(font().pointSizeF());
        FText->setFont(type);
        FText->setLineWrapMode(QTextEdit::NoWrap);
        FText->setPlainText(text);
    }
    const QFontMetrics type(FText->font());
    const int letter = type.averageCharWidth();
    const int longest = kind == HTML ? 0 : qCeil(FText->document()->idealWidth()) + 3 * letter;
    FText->setMinimumSize(std::clamp(longest, letter * 60, letter * 120), type.lineSpacing() * 12);
    SetForm(Form{Control(FText)});
    AddButton(QStringLiteral("OK"), mrOk);
    AddSideButton(
        QStringLiteral("&Drukuj"), [this] { Print(); }, QStringLiteral("document-print"));
}

void TShowStringsDlg::Print()
{
    QPrinter printer(QPrinter::HighResolution);
    printer.setDocName(windowTitle());
    if (QPrintDialog(&printer, this).exec() != QDialog::Accepted)
        return;
    const std::unique_ptr<QTextDocument> page(FText->document()->clone());
    QTextCursor top(page.get());
    QTextCharFormat bold;
    bold.setFontWeight(QFont::Bold);
    top.insertText(windowTitle(), bold);
    top.insertBlock();
    top.insertBlock();
    page->print(&printer);
}
