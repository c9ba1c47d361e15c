#pragma once

#include <QVariant>

#include <memory>
#include <optional>

class TAppLanguagesPersist;

/// A customer abroad reads his printout in his own language, captions and page numbers, too: from Speak to End the
/// program says in it whatever the company has translated for customers.
class TSpokenLanguage
{
public:
    TSpokenLanguage();
    ~TSpokenLanguage();

    /// Nothing happens for Polish, or where the company does not want it.
    void Speak(const QString &language);
    void End();
    /// A text, while another language is spoken.
    void Translate(QVariant &value) const;

private:
    std::unique_ptr<TAppLanguagesPersist> FOfCustomers;
    std::optional<std::pair<TAppLanguagesPersist *, QString>> FUsual; // while another one is spoken
};
