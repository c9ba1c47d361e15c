#include "AmountToWordsTranslated.h"

#include "SqlWork.h"

QString AmountToWordsTranslated(TWordsMode mode, const QString &name, const QString &language, const TDecimal &value)
{
    const QString text = AmountToWords(mode, name, value);
    if (mode != wmDigits || language.isEmpty())
        return text;
    QStringList words = text.split(u' ', Qt::SkipEmptyParts);
    QList<TSqlText> questions;
    for (const QString &word : words)
        questions += TSqlText("kelt_Translate_Word(?, ?)", word, language);
    const QVariantList answers = SqlWork->GetRowValues("SELECT " + TSqlText::Joined(questions, ", "));
    for (qsizetype i = 0; i < words.size(); ++i)
        if (const QString translated = answers.value(i).toString(); !translated.isEmpty())
            words[i] = translated;
    return words.join(u' ');
}
