#include "FR_Alert.h"

#include "crm/links/C_UserLinks.h"
#include "crm/reminders/C_Reminders.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"

TFRAlert::TFRAlert(TEcrm_usr_linksShell &persons) : TFormElement(feColumn)
{
    const auto isOwn = [&persons] { return persons.OwnRow() >= 0; };
    const auto begins = [&persons] { return persons.GetMasterShell()->FieldByName("StartTime")->Value(); };
    const auto value = [&persons, begins](const QString &field, TFormElement element) {
        element.P.Get = [&persons, field] {
            const int row = persons.OwnRow();
            return row < 0 ? QVariant() : persons.GetDataSet()->ValueAt(row, persons[field]);
        };
        element.P.Set = [&persons, begins, field](const QVariant &value) {
            persons.GetDataSet()->SetRecNo(persons.OwnRow() + 1);
            persons.EditIfNeeded();
            persons[field]->SetValue(value);
            // Without a time nobody would ever be reminded.
            if (field == u"Alert" && value.toInt() != alNone && persons["AlertAt"]->IsNull())
                persons["AlertAt"]->SetValue(begins());
            else if (field == u"AlertAt" && !value.isNull() && persons["Alert"]->AsInteger() == alNone)
                persons["Alert"]->SetValue(int(alScreen)); // who names a time wants to be reminded
            persons.Post();
        };
        return element;
    };
    TFormElement inCalendar = Field({}, "Widoczne w terminarzu?").As(ekCheck).Enabled(isOwn);
    inCalendar.P.Get = [&persons] { return persons.IsInOwnCalendar(); };
    inCalendar.P.Set = [&persons](const QVariant &shown) { persons.SetInOwnCalendar(shown.toBool()); };
    const auto whose = [&persons]() -> QString {
        const int row = persons.OwnRow();
        if (row < 0)
            return "Przypomnienia, terminarz... dla grupy nie podlegają edycji !!!";
        const auto text = [&](const char *field) {
            return persons.GetDataSet()->ValueAt(row, persons[field]).toString();
        };
        return QString("Przypomnienia, terminarz... dla %1 jako »%2«")
            .arg(text("NazwiskoImie"), persons.GetLevelName(text("poziom").toInt()));
    };
    const auto lacksAddress = [answer = std::make_shared<std::optional<bool>>()] {
        if (!*answer) // asked once
            *answer = SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM kontakty WHERE osobaGUID = ? AND typ_medium = 3 "
                                                "AND nieaktywny = 0 AND adres <> ''",
                                                User->GetUserGUID()}) == 0;
        return **answer;
    };
    const TChoices ways{{0, "(brak powiadomień)", {}},
                        {1, "Powiadom na ekranie", {}},
                        {2, "Wyślij E-mail", {}},
                        {3, "Wysłano już E-mail-a", {}}};
    const TFormElement moment = Field({}, "Powiadom ...").As(ekDateTime).Planned(begins).Enabled(isOwn);
    Children = {Text(whose),
                Group{QString(), value("Alert", Field({}, "Typ powiadomienia:").Choices(ways).Enabled(isOwn)),
                      Text([] {
                          return QString("Nie masz adresu e-mail w ewidencji osób: przypomnienie nie dojdzie.");
                      }).Visible([&persons, lacksAddress] {
                          const int row = persons.OwnRow();
                          return row >= 0 && persons.GetDataSet()->ValueAt(row, persons["Alert"]) == alMail &&
                                 lacksAddress();
                      }),
                      Row{value("AlertAt", moment), inCalendar}}};
}
