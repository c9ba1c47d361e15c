#include "FR_CrmOpis.h"

#include <QTextBrowser>

#include "crm/events/C_CommisionTimes.h"
#include "framework/data/JDB.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TApplication.h"

TFRCrmOpis::TFRCrmOpis(const TDataSource &events) : FHeading(new QLabel), FDelay(new QLabel), FText(new QTextBrowser)
{
    auto *const column = new QVBoxLayout(this);
    const int gap = fontMetrics().height() / 3;
    column->setContentsMargins(gap, gap, 0, 0);
    column->setSpacing(gap);
    for (QLabel *const line : {FHeading, FDelay}) {
        line->setTextFormat(Qt::PlainText);
        line->setWordWrap(true);
        column->addWidget(line);
    }
    QFont bold = font();
    bold.setBold(true);
    FHeading->setFont(bold);
    QPalette warning = palette();
    warning.setColor(QPalette::WindowText, Qt::red);
    FDelay->setPalette(warning);
    column->addWidget(FText, 1);
    const auto show = [this, &events] { TApplication::Safely([&] { Show(events); }); };
    connect(&events, &TDataSource::DataChange, this, show);
    connect(&events, &TDataSource::StateChange, this, show);
    show();
}

void TFRCrmOpis::Show(const TDataSource &events)
{
    const TDataSet *const row = events.DataSet();
    const bool shown = !DataSetIsEmpty(row);
    QStringList heading;
    QString text, delay;
    if (shown) {
        const auto value = [&](const char *name) {
            const TField *const field = row->FindField(name);
            return field ? field->AsString() : QString();
        };
        heading = {value("idn"), value("Temat"), value("KontrahNazwa")};
        heading.removeAll(QString());
        text = value("Opis");
        delay = DelayOf(*row).Text();
    }
    FHeading->setText(heading.join(" · "));
    FHeading->setVisible(shown);
    FDelay->setText(delay);
    FDelay->setVisible(!delay.isEmpty());
    if (text != FText->toPlainText())
        FText->setPlainText(text);
}
