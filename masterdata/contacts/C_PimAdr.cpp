#include "C_PimAdr.h"

#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "platform/data/EError.h"
#include "platform/forms/Signs.h"
#include "shell/places/SysIds.h"

static const QStringList MediaNames{"Telefon", "Faks",       "Telefon komórkowy",
                                    "E-mail",  "Strona WWW", "Telefon wewnętrzny"};
/// Icons of the media first.
static const QStringList ContactIcons{"call-start", "document-print", "smartphone",      "mail-send",
                                      "globe",      "phone",          "mail-attachment", "im-user"};

QIcon ContactIcon(int index)
{
    return QIcon::fromTheme(ContactIcons.value(index, ContactIcons.last()));
}

TOwnerKind OwnerKindOfLink(const QString &linkField)
{
    return linkField.compare("osobaGUID", Qt::CaseInsensitive) == 0 ? okOsoba : okKontrahent;
}

TShellEPimExt::TShellEPimExt(TDBAppShellModify *master, const QString &masterLinkField)
    : OwnerKind(OwnerKindOfLink(masterLinkField))
{
    DefineColumns();
    MasterLinkField = masterLinkField;
    SetMasterShell(master);
}

TShellEPimExt::TShellEPimExt(TOwnerKind kind, const QString &ownerGUID) : OwnerKind(kind), FOwnerGUID(ownerGUID)
{
    DefineColumns();
    RightName = kind == okOsoba ? "HR_KD_NDE" : "kontrah|poziom";
    PlaceId = LogId = siKontakty;
    WriteChangeLog = true;
}

void TShellEPimExt::DefineColumns()
{
    SetupShell(kmList, "k", "GUID");
    GetDataSet()->setProperty(Signs::TextsDown, true); // new numbers and addresses stand one below the other
    DefaultSQL = "SELECT k.* FROM t_pim_e k ORDER BY nieaktywny, priorytet DESC, typ_medium, LP";
    Permissions |= spDelete;

    const auto medium = [this] { return FieldByName("typ_medium")->AsInteger(); };
    const auto shownAddress = [medium](TField *field, QString &text, bool display) {
        text = display ? ShownAddress(field->AsString(), medium()) : field->AsString();
    };
    QStringList priorities;
    for (int priority = 0; priority <= 7; ++priority)
        priorities += QString("priorytet %1").arg(priority);
    FieldDefs() = {
        Col("typ_medium", "Kont. przez...", 20)
            .OneOf(MediaNames)
            .Pictures(ContactIcons.first(MediaNames.size()))
            .OnChange([this](TField *) { MediumChanged(); }),
        Col("adres", "Numer/Adres etc.", 32).OnGetText(shownAddress),
        Col("opis", "Opis", 26),
        Col("ex_Numer_Edit", "Numer").Hidden().OnGetText(shownAddress).OnChange([this](TField *) { JoinNumber(); }),
        Col("ex_Numer_Ext", "Wewn.", 6).Hidden().OnChange([this](TField *) { JoinNumber(); }),
        Col("RecordMode", "Rodzaj kontaktu", 14)
            .Hidden()
            .OneOf({"Osobiste", "Służbowe"}, {"OO", "OK"})
            .NotCopied()
            .OnChange([this](TField *) { RecordModeChanged(); }),
        Col("priorytet", "Priorytet", 11).Hidden().OneOf(priorities),
        YesNo("nieaktywny", "Nieaktywny").Hidden(),
        YesNo("newsletter", "Newsletter").Hidden().OnValidate([medium](TField *newsletter) {
            if (newsletter->AsBoolean() && medium() != mdEmail)
                throw EError("Newsletter wysyła się tylko na adres e-mail.");
        }),
        // Of whoever has it, who may get another name in the same save.
        Col("K_Nazwa", "Dotyczy", 24).ReadOnly().Hidden(),
        Unseen("O_Nazwisko").ReadOnly(),
    };
}

// The owner

QString TShellEPimExt::OwnerGUID() const
{
    return GetMasterShell() ? GetMasterShell()->KeyValueAsString() : FOwnerGUID;
}

QString TShellEPimExt::OwnerName() const
{
    return SqlWork->GetStringValue({OwnerKind == okOsoba
                                        ? "SELECT CONCAT(Nazwisko, ' ', Imiona) FROM osoby WHERE GUID = ?"
                                        : "SELECT nazwa FROM kontrah WHERE GUID = ?",
                                    OwnerGUID()});
}

QString TShellEPimExt::Employer() const
{
    if (OwnerKind != okOsoba)
        return {};
    if (const TField *const onCard = GetMasterShell() ? GetMasterShell()->FindField("kontrGUID") : nullptr)
        return onCard->AsString();
    return SqlWork->GetStringValue({"SELECT kontrGUID FROM osoby WHERE GUID = ?", OwnerGUID()});
}

bool TShellEPimExt::IsOwnRecord()
{
    return SqlWork->GetIntegerValue({OwnerKind == okOsoba
                                         ? "SELECT COUNT(*) FROM osoby WHERE GUID = ? AND idnuser = ?"
                                         : "SELECT COUNT(*) FROM kontrah WHERE GUID = ? AND odpowiada IN ('', ?)",
                                     OwnerGUID(), User->GetLogin()}) > 0;
}

// Views

void TShellEPimExt::ApplyViewFilter(const QString &recordMode, const QString &mediaTab)
{
    TClientDataSet &rows = *GetDataSet();
    rows.CheckBrowseMode();
    FViewPositions[FRecordMode + '_' + FMediaTab] = KeyValue();
    FRecordMode = recordMode;
    FMediaTab = mediaTab;
    rows.SetFilter(QString("RecordMode = '%1' AND ex_media_TAB = '%2'").arg(recordMode, mediaTab));
    rows.SetFiltered(!recordMode.isEmpty());
    if (const QVariant key = FViewPositions.value(recordMode + '_' + mediaTab); !key.isValid() || !LocateKey(key))
        First();
}

// Rows

void TShellEPimExt::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    const QString mode = OwnerKind == okKontrahent ? "KK"
                         : !FRecordMode.isEmpty()  ? FRecordMode
                         : Employer().isEmpty()    ? "OO"
                                                   : "OK";
    GetDataSet()->SetFieldValues("GUID;NewRecord;IsDefaultOpis;rodzaj;nieaktywny;priorytet;newsletter;opis",
                                 QVariantList{NewKeyValue(), 1, 1, 0, 0, 0, 0, ""});
    GetDataSet()->SetFieldValues("kontrGUID;osobaGUID",
                                 OwnerKind == okOsoba ? QVariantList{"", OwnerGUID()} : QVariantList{OwnerGUID(), ""});
    GetDataSet()->SetFieldValues("RecordMode;typ_medium",
                                 QVariantList{mode, int(FMediaTab == "INTERNET" ? mdEmail : mdTelefon)});
}

void TShellEPimExt::AddFromExample(const TDataSet &example)
{
    const QVariant description = example["Descryption_Example"]->Value();
    Append();
    GetDataSet()->SetFieldValues("typ_medium;ex_media_TAB;ex_ImgIdx;ex_media_notify;ex_media_notify_code",
                                 example.FieldValues("ID_Media;ex_media_TAB;ImgIdx;media_notify;media_notify_code"));
    GetDataSet()->SetFieldValues("opis;Descryption_Input;ex_Descryption",
                                 QVariantList{description, description, description});
}

void TShellEPimExt::ToggleNewsletter()
{
    EditIfNeeded();
    TField &flag = *FieldByName("newsletter");
    flag.SetValue(int(flag.AsInteger() != 1));
    Post();
}

void TShellEPimExt::MediumChanged()
{
    const int medium = FieldByName("typ_medium")->AsInteger();
    const QString tab = IsTelephone(medium) ? "PHONE" : medium <= mdWWW ? "INTERNET" : "OTHER";
    GetDataSet()->SetFieldValues("ex_media_TAB;ex_ImgIdx", QVariantList{tab, medium});
}

void TShellEPimExt::RecordModeChanged()
{
    if (FDeriving || OwnerKind != okOsoba)
        return;
    FieldByName("kontrGUID")->SetValue(FieldByName("RecordMode")->AsString() == "OK" ? Employer() : QString(""));
}

void TShellEPimExt::JoinNumber()
{
    if (FDeriving)
        return;
    const QString number = FieldByName("ex_Numer_Edit")->AsString(),
                  extension = FieldByName("ex_Numer_Ext")->AsString();
    if (std::ranges::any_of(extension, [](QChar sign) { return sign.isLetter(); }))
        throw EError("Numer wewnętrzny nie ma liter.", "ex_Numer_Ext");
    FieldByName("adres")->SetValue(extension.isEmpty() ? number : number + 'w' + extension);
}

/// The address and the contractor's key decide, whoever has written them: the other columns follow.
void TShellEPimExt::BeforePostHook()
{
    TDBAppShellModify::BeforePostHook();
    const QScopedValueRollback deriving(FDeriving, true);
    const int medium = FieldByName("typ_medium")->AsInteger();
    const QString address = StoredAddress(FieldByName("adres")->AsString(), medium);
    const TField &shown = *FieldByName(FMediaTab == "PHONE" ? "ex_Numer_Edit" : "adres");
    // What was added and never filled in is no contact; the save leaves it out.
    if (address.isEmpty() && !(FieldByName("opis")->AsString() + FieldByName("adres")->OldValue().toString()).isEmpty())
        throw EDatabaseError("Podaj numer lub adres tego kontaktu albo go usuń.", shown);
    if (IsTelephone(medium) && address.contains(u'@'))
        throw EDatabaseError("„" + address + "” to adres e-mail, a nie numer telefonu.", shown);
    const bool isNew = !address.isEmpty() && address != FieldByName("adres")->OldValue().toString();
    if (isNew && IsTelephone(medium) && std::ranges::none_of(address, [](QChar sign) { return sign.isDigit(); }))
        throw EDatabaseError("„" + address + "” to nie numer telefonu.", shown);
    if (isNew && medium == mdEmail && !address.contains(u'@'))
        throw EDatabaseError("„" + address + "” to nie adres e-mail.", shown);
    const TPimAddrFmt number = IsTelephone(medium) ? TPimAddrFmt::ParseFull(address) : TPimAddrFmt();
    GetDataSet()->SetFieldValues("RecordChanged;adres;ex_Numer_Edit;ex_Numer_Ext;InvalidNumber",
                                 QVariantList{1, "" + address, "" + (number.IsReadable() ? number.Number() : address),
                                              "" + number.Extension, int(IsTelephone(medium) && !number.IsReadable())});
    if (OwnerKind == okOsoba)
        FieldByName("RecordMode")->SetValue(FieldByName("kontrGUID")->AsString().isEmpty() ? "OO" : "OK");
}

// The server's buffer

TSqlText TShellEPimExt::Tool(const char *action) const
{
    return {"CALL PIM_E_Tool(?, ?, ?)", action, QString(QChar(char(OwnerKind))), "" + OwnerGUID()};
}

TSqlText TShellEPimExt::GetPreOpenSQL()
{
    return "BEGIN NOT ATOMIC " + TSqlText::Joined({Tool("INIT"), Tool("PREPARE"), Tool("EDIT")}, "; ") + "; END";
}

/// The buffer shows what colleagues have saved meanwhile, so nothing of that is overwritten unseen.
void TShellEPimExt::ApplyRecord()
{
    if (GetDataSet()->ChangeCount() == 0)
        return;
    SqlWork->ExecSQL(GetPreOpenSQL());
    const QScopedValueRollback deriving(FDeriving, true);
    TDBAppShellModify::ApplyRecord();
    SqlWork->ExecSQL(Tool("APPLY"));
}

void TShellEPimExt::AfterApplyChanges()
{
    TDBAppShellModify::AfterApplyChanges();
    if (LastApplyOK() && IsActive())
        RefreshAllRows();
    if (LastApplyOK() && !GetMasterShell())
        TPlaces::Broadcast(RECORDSCHANGED, int(OwnerKind == okOsoba ? siHR : siKontrahent), QVariantList{FOwnerGUID});
}
