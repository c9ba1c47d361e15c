#include "TStoredComponent.h"

#include "ObjectText.h"
#include "TPropsStorage.h"

TStoredComponent::TStoredComponent(QObject *owner) : QObject(owner) {}

QString TStoredComponent::GetPropsText()
{
    Q_EMIT BeforeGetProps();
    const QString text = PropsToText();
    if (!FInitialProps)
        FInitialProps = text;
    return text;
}

void TStoredComponent::SetPropsText(const QString &text)
{
    SaveInitialProps();
    try {
        TextToProps(text);
    } catch (const EPropsError &error) {
        ReportDamagedProps(Stored_IdStored + ' ' + objectName(), error.Message());
    }
    Q_EMIT AfterSetProps();
}

void TStoredComponent::SaveInitialProps()
{
    if (!FInitialProps)
        GetPropsText();
}

void TStoredComponent::RestoreInitialProps()
{
    if (!FInitialProps)
        return;
    SetPropsText(*FInitialProps);
    Q_EMIT AfterRestoreInitialProps();
}

QString TStoredComponent::PropsToText()
{
    TPropsStorage storage;
    RegisterStoredProps(storage);
    return storage.IsEmpty() ? ComponentToText(this) : storage.Text();
}

void TStoredComponent::TextToProps(const QString &text)
{
    TPropsStorage storage;
    RegisterStoredProps(storage);
    if (storage.IsEmpty() && !text.startsWith('[')) {
        TextToComponent(this, text);
        return;
    }
    // Older versions kept everything as ini text.
    if (storage.IsEmpty()) {
        for (const QMetaProperty &property : TPublished(this).Properties())
            storage.Add(this, QString::fromLatin1(property.name()));
    }
    storage.Load(text);
}
