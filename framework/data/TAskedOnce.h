#pragma once

#include <QHash>

#include "SqlWork.h"
#include "framework/props/JPlaces.h"

/// What a window shows of other records than its own. It asks whenever it is drawn, and the server once, until records
/// change somewhere.
class TAskedOnce : private IPlacesActor
{
public:
    QString operator()(const TSqlText &question)
    {
        const QString key = question.ToString();
        if (!FAnswers.contains(key))
            FAnswers[key] = SqlWork->GetStringValue(question);
        return FAnswers[key];
    }

private:
    void Notify(const QString &message, const QVariant &, const QVariant &) override
    {
        if (message == RECORDSCHANGED)
            FAnswers.clear();
    }

    QHash<QString, QString> FAnswers;
};
