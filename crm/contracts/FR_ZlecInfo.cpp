#include "FR_ZlecInfo.h"

#include <QGridLayout>
#include <QLabel>

TFRZlecInfo::TFRZlecInfo(const QString &key, QWidget *owner)
    : QWidget(owner), FLabel(new QLabel), FZlecenie(new QLabel), FKontrakt(new QLabel)
{
    setObjectName("FR_ZlecInfo");
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    for (QLabel *const text : {FLabel, FZlecenie, FKontrakt}) {
        text->setTextFormat(Qt::PlainText);
        text->setMargin(fontMetrics().height() / 4);
    }
    QFont bold = font();
    bold.setBold(true);
    FLabel->setFont(bold);
    FLabel->setAutoFillBackground(true);
    FLabel->setBackgroundRole(QPalette::Highlight);
    FLabel->setForegroundRole(QPalette::HighlightedText);

    auto *const lines = new QGridLayout(this);
    lines->setContentsMargins({});
    lines->setVerticalSpacing(0);
    lines->addWidget(FLabel, 0, 0, 1, 2);
    lines->addWidget(FZlecenie, 1, 0);
    lines->addWidget(FKontrakt, 1, 1);
    lines->setColumnStretch(1, 1);
    ShowKey(key);
}

void TFRZlecInfo::ShowKey(const QString &key)
{
    FOrder.SetZlecGUID(key);
    const auto text = [this](const char *field) { return FOrder.HasRecords() ? FOrder[field]->AsString() : QString(); };
    FLabel->setText(text("Label"));
    FZlecenie->setText(text("Zlecenie"));
    FKontrakt->setText(text("Kontrakt"));
}
