#pragma once

#include <QString>

class QWidget;
class TDataSource;

/// What the windows of contractors have from crm, which stands above them.
class ICrm
{
public:
    /// The events of the current contractor of a list or a card, with what can be done about them. Without deferred it
    /// follows every record at once.
    virtual QWidget *NewEventList(TDataSource *contractors, bool deferred = true) = 0;
    virtual bool MayAddEvents() = 0;
    virtual void NewNote(const QString &contractor, const QString &text) = 0;
    /// Among his documents, as the next version of his trade terms; the key.
    virtual QString StoreTerms(const QString &contractor, const QString &name, const QByteArray &content) = 0;
};

/// Filled by crm.
inline ICrm *Crm = nullptr;
