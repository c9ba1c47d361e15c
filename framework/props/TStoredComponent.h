#pragma once

#include <QObject>

#include "TProfileStored.h"

class TPropsStorage;

/// A component whose settings are kept in the user's profiles: all that it publishes, as object text, or chosen
/// properties of its own and of others, as ini text.
class TStoredComponent : public QObject, public TProfileStored
{
    Q_OBJECT
public:
    explicit TStoredComponent(QObject *owner = nullptr);

    QString GetPropsText() override;
    void SetPropsText(const QString &text) override;

    /// Takes the settings to go back to, once; without a call, those before the first profile was loaded.
    void SaveInitialProps();
    void RestoreInitialProps() override;

Q_SIGNALS:
    /// The settings are about to be taken: bring them up to date.
    void BeforeGetProps();
    /// The settings were loaded: show them.
    void AfterSetProps();
    void AfterRestoreInitialProps();

protected:
    /// Names the properties to keep; none means all that the component publishes.
    virtual void RegisterStoredProps(TPropsStorage &storage) { Q_UNUSED(storage); }
    // For components whose text is of their own making, or is not to be taken over as it stands.
    virtual QString PropsToText();
    virtual void TextToProps(const QString &text);

private:
    std::optional<QString> FInitialProps;
};
