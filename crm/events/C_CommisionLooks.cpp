#include "C_CommisionLooks.h"

#include <QIcon>

#include "C_CommisionKinds.h"
#include "platform/data/TDataSet.h"
#include "platform/data/TDecimal.h"
#include "platform/forms/TDataSetModel.h"

int CommisionStatusImageIndex(int status, const TDecimal &progress)
{
    static const QHash<int, int> images = {{csInProgress, 1}, {csSuspended, 2}, {csDone, 3},
                                           {csRejected, 4},   {csFinished, 5},  {csReserved, 5},
                                           {csHandedOver, 5}, {csToCheck, 6},   {csContractToCheck, 6}};
    const bool toCheck = status == csToCheck || status == csContractToCheck;
    return images.value(progress >= 100 && !toCheck ? csDone : status);
}

QIcon CommisionStatusIcon(int imageIndex)
{
    static const QStringList names = {"flag-red",  "media-playback-start", "media-playback-pause",
                                      "dialog-ok", "dialog-cancel",        "task-complete",
                                      "edit-find", "view-list-details"};
    return QIcon::fromTheme(names.value(imageIndex));
}

int CommisionKindImageIndex(int kind, int subKind)
{
    switch (kind) {
    case rzPlan:
        return subKind == 1 ? 25 : kind;
    case rzTerm:
        return subKind == 0 ? kind : std::min(subKind + 12, 19);
    case rzAgreement:
        return subKind == 0 ? kind : subKind + 21;
    case rzOrder:
        return subKind == 1 ? 29 : kind;
    case rzOther:
        return subKind > 0 ? subKind + 29 : 2;
    case rzCorrespondence:
        return 43;
    default:
        return kind;
    }
}

QIcon CommisionKindIcon(int imageIndex)
{
    static const QHash<int, QString> names = {{rzPlan, "project-development"},
                                              {rzStage, "view-time-schedule"},
                                              {rzRequest, "mail-task"},
                                              {rzConclusion, "dialog-messages"},
                                              {rzMeeting, "system-users"},
                                              {rzVisit, "mark-location"},
                                              {rzNote, "view-pim-notes"},
                                              {rzLetter, "mail-message"},
                                              {rzTask, "view-task"},
                                              {rzWorkTime, "chronometer"},
                                              {rzTerm, "view-calendar-day"},
                                              {rzAgreement, "document-sign"},
                                              {rzOrder, "view-pim-tasks"},
                                              {13, "view-calendar-wedding-anniversary"},
                                              {rzWorkCard, "view-calendar-list"},
                                              {18, "view-media-visualization"},
                                              {19, "view-calendar-holiday"},
                                              {AllKindsImageIndex, "view-list-details"},
                                              {22, "view-financial-list"},
                                              {23, "view-certificate"},
                                              {25, "document-sign"},
                                              {29, "run-build"},
                                              {32, "package"},
                                              {34, "go-next"},
                                              {43, "mail-send"}};
    return QIcon::fromTheme(names.value(imageIndex, "view-calendar"));
}

void SetCommisionFontByValues(int kind, int status, bool read, TCellParams &cell)
{
    struct TLook
    {
        QRgb Color;
        bool StrikeOut = false;
    };
    static const std::map<int, TLook> looks = {
        {csReported, {0xFF0000}},       {csInProgress, {0x0000FF}},       {csDone, {0x008000, true}},
        {csFinished, {0x008080, true}}, {csSuspended, {0xFF8040}},        {csToCheck, {0x000080}},
        {csRejected, {0x808000, true}}, {csHandedOver, {0x800000, true}}, {csContractToCheck, {0x00FF00}}};
    const auto look = kind == rzNote ? looks.end() : looks.find(status);
    if (look != looks.end())
        cell.Color = QColor(look->second.Color);
    cell.StrikeOut = look != looks.end() && look->second.StrikeOut;
    cell.Bold = !read;
}

void SetCommisionFont(const TDataSet &row, TCellParams &cell)
{
    const TField *const read = row.FindField("Odczytany");
    SetCommisionFontByValues(row["Rodzaj"]->AsInteger(), row["Status"]->AsInteger(), !read || read->AsInteger() != 0,
                             cell);
}

static QIcon PictureOfCommisionCell(const TDataSet &row, const TField &column, const QString &kindColumn)
{
    const QString name = column.FieldName();
    if (name.compare(kindColumn, Qt::CaseInsensitive) == 0)
        return CommisionKindIcon(CommisionKindImageIndex(row["Rodzaj"]->AsInteger(), row["PodRodzaj"]->AsInteger()));
    if (name == "NameStatus")
        return CommisionStatusIcon(CommisionStatusImageIndex(row["Status"]->AsInteger(), row["Progress"]->AsDecimal()));
    if (const int priority = row["Priorytet"]->AsInteger(); name == "PriorytetLK")
        return QIcon::fromTheme(priority < 3 ? "arrow-up" : priority < 5 ? "arrow-right" : "arrow-down");
    return name == "IleDoc" && column.AsInteger() > 0 ? QIcon::fromTheme("mail-attachment") : QIcon();
}

void PaintCommisionCell(TCellParams &cell, const QString &kindColumn)
{
    const TDataSet &row = *cell.Field->DataSet();
    SetCommisionFont(row, cell);
    cell.Icon = PictureOfCommisionCell(row, *cell.Field, kindColumn);
}

QString CommisionProgressText(const TDecimal &progress)
{
    if (progress < 0)
        return "-";
    if (progress == 0)
        return "brak postępów";
    if (progress == 100)
        return "zakończono";
    return progress.Trimmed().ToString().replace(u'.', QLocale().decimalPoint()) + u'%';
}
