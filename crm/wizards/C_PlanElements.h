#pragma once

#include <QDate>
#include <QStringList>

// What a new event is divided into: a plan into stages, a request into tasks.

enum TPlanType { ptProject, ptSingle, ptMultiple, ptWeek, ptDay };
/// In that order.
extern const QStringList PlanTypeNames;

/// The topics of the stages that a plan begins with. The count is for ptMultiple and ptDay, the day for ptWeek.
QStringList DefaultPlanElements(TPlanType type, int count, QDate day);
/// A Sunday belongs to the week that follows it.
QDate MondayOfPlan(QDate day);

/// The pieces between its semicolons.
QStringList SubTasksOf(const QString &text);
/// The first line of a note.
QString TopicOfNote(const QString &text);
