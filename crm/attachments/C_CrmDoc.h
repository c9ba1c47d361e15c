#pragma once

#include "C_DocumentStore.h"
#include "framework/data/TClientDataSetBrowseShell.h"

/// What was agreed with the client of an event, as its documents: forms filled in, and files. Versions are counted over
/// the whole event, the newest stands last. Changes are stored at once.
class TShlCrmDoc : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShlCrmDoc();

    /// In force from the next opening.
    void SetEventGUID(const QString &event) { FEvent = event; }
    /// Opens it on the newest one.
    void Reload();

    // What the current attachment is
    /// A form to be filled in, and no file.
    bool IsForm() const { return HasRecords() && FieldByName("Formularz")->AsBoolean(); }
    /// The values filled in.
    QString Packet() const;
    void ReplacePacket(const QString &packet);

    /// The next version, and current from now on.
    void AddPacket(const QString &name, const QString &packet);
    void AddFile(const QString &path);
    /// Adds a copy of the current document, form or file; a file keeps its ending.
    void AddCopy(const QString &name);

protected:
    TSqlText GetDefaultSQL() override;

private:
    void Add(TNewDocument document);

    QString FEvent;
};
