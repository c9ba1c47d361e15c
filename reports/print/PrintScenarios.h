#pragma once

#include <QList>
#include <QVariant>

#include <optional>

#include "TPrintParams.h"

class TDataSet;

// Printouts are described in the database: a scenario has sections, each a template with its printer, its paper and the
// statements that bring its data.

/// One template of a scenario and how it is printed.
struct TPrintSection
{
    int Lp = 0;
    QString File;     // the template's key in the register of templates
    QString FileName; // of the template, without folder; empty when the register lacks it
    bool LookForNewer = false;
    QString IpsGuid; // of its statements and questions
    QString Printer; // this workstation's name of it; empty for the default one
    TPrintParams Params;
    int Copies = 1;
    bool PrintWithPrev = false; // one job with the section before
    int Podajnik = 0;           // paper source, from 1; 0 leaves it to the template
    bool Landscape = false;
    QString Sekcja; // "ORG" for the original of a document
    int RodzajObj = 0;
    QString Opis;
    bool LocalPageEnum = false;
    bool ShowDialog = false;
};

struct TPrintScenario
{
    QString GUID, Name, MailSubject;
    QList<TPrintSection> Sections;
};

/// A scenario with its sections; nothing when there is none that this user and workstation may print. Says so, unless
/// the scenario wants that to pass in silence, or whoever asks can do without it.
std::optional<TPrintScenario> ReadScenario(const QString &scenario, bool tell = true);
/// False when it is there for other groups of users.
bool MayPrintScenario(const QString &scenario);
/// Tells why a section without a registered template is not printed; administrators may have it registered.
void OfferToRegisterTemplate(const QString &file);

/// The family of objects that documents of trade and stock belong to.
extern const QString DocumentFamily;

/// What can be printed instead, in the order of priority.
struct TScenarioOffer
{
    QString GUID, Name;
};
/// The scenarios of a kind of object. Those of sub-kind 0 when the sub-kind has none.
QList<TScenarioOffer> KindScenarios(const QString &family, int kind, int subKind);
/// The scenarios of the group that one heads.
QList<TScenarioOffer> GroupScenarios(const QString &group);
QString GetScenarioPresentGroup(const QString &scenario);

/// The statements of a section. Names between "#" stand for the answers to its questions.
struct TSectionSQL
{
    QString Init, Data, Final;
};
TSectionSQL ReadSectionSQL(const QString &ipsGuid);
/// Asks what the statements want to know; values by name. EAbort when the user gives up. The list gives values that
/// are taken from its current record.
QHash<QString, QVariant> AskSectionParams(const QString &ipsGuid, const TDataSet *list);

/// The records a printout is about, for its statements to join: tmp_Prn_Chk_GUID.
void SetPrintCheckedGUID(const QStringList &keys);
