#include "C_PlanElements.h"

const QStringList PlanTypeNames{"Zwykły projekt (plan, przedsięwzięcie)", "Prosty plan jedno-elementowy",
                                "Prosty plan wielo-elementowy", "Plan na tydzień", "Plan dnia"};

QDate MondayOfPlan(QDate day)
{
    return day.addDays(1 - day.dayOfWeek() % 7);
}

QStringList DefaultPlanElements(TPlanType type, int count, QDate day)
{
    const int counts[] = {0, 1, count, 5, count};
    QStringList topics;
    for (int number = 1; number <= counts[type]; ++number)
        topics += type != ptWeek
                      ? QString("Element %1").arg(number)
                      : QString("%1. %2 %3")
                            .arg(number)
                            .arg(QLocale().dayName(number), MondayOfPlan(day).addDays(number - 1).toString("MM.dd"));
    return topics;
}

QStringList SubTasksOf(const QString &text)
{
    QStringList tasks;
    for (const QString &piece : text.split(u';'))
        if (!piece.trimmed().isEmpty())
            tasks += piece.trimmed();
    return tasks;
}

QString TopicOfNote(const QString &text)
{
    return text.trimmed().section(u'\n', 0, 0).trimmed().left(254);
}
