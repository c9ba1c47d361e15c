#pragma once

#include "C_ECommision.h"

/// Base of the shells that change several small events at once. With a master they are those under that event that the
/// user sees, and new ones go there; without one the shell opens a single event by its key.
class TShlETaskPersist : public TShlEComsTaskPersist
{
    Q_OBJECT
public:
    /// In force from the next opening.
    void SetMasterGUID(const QString &master);
    const QString &MasterGUID() const { return FMaster; }

protected:
    explicit TShlETaskPersist(TKindKey defaultKind);

    /// Holds for the rows under the master.
    virtual TSqlText UnderMaster() const { return {"C.ParentGUID = ?", FMaster}; }
    TSqlText PrepareBaseSQL() override;
    void InitNewCommision() override;

private:
    QString FMaster;
};

/// The tasks that are parts of the master, each with its performer: OsobaGUID and NazwiskoImie.
class TShlEZadania : public TShlETaskPersist
{
    Q_OBJECT
public:
    explicit TShlEZadania(TKindKey defaultKind = {rzTask});

protected:
    TSqlText UnderMaster() const override;
};

/// Tasks as above, for the master's children: the stages or items of a plan. They may be removed for good.
class TShlEItems : public TShlEZadania
{
    Q_OBJECT
public:
    explicit TShlEItems(TKindKey defaultKind = {rzTask});

protected:
    TSqlText UnderMaster() const override { return TShlETaskPersist::UnderMaster(); }
    void AddPersonsTo(const QString &event) override;
};

/// A task with the person who asked for it: cul_4_idn and cul_4_osoba.
class TShlEZadaniaShort : public TShlETaskPersist
{
    Q_OBJECT
public:
    TShlEZadaniaShort();

    /// An event that is opened gets the tasks of the company's template that it lacks.
    bool FromTemplate = false;

protected:
    void AfterEditEvents() override;
};

/// The user's calendar: the events of any kind that his links put there. Its open parameter is a TCommisionView.
class TShlETerminy : public TShlETaskPersist
{
    Q_OBJECT
public:
    TShlETerminy();

protected:
    TSqlText PrepareBaseSQL() override;
    void RecordsChanged(int place, const QVariantList &keys) override;
};
