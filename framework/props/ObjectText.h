#pragma once

#include "PublishedProps.h"

#include "platform/data/EError.h"

// Published properties as a readable text:
//
//     object FCSql: TFilterConteners
//       EditorPagePosition = 2
//       Filters = <
//         item
//           Name = 'symbol'
//           Active = True
//         end>
//     end

/// A stored text cannot be read.
class EPropsError : public EError
{
public:
    using EError::EError;
};

/// What differs from a newly made object; with the components it owns when asked for.
QString ComponentToText(const TPublished &component, bool withChildren = false);
/// Reads the text's first object into the component and the components it owns; what the text leaves out becomes as in
/// a newly made object. A damaged text raises EPropsError and changes nothing. The component keeps its own name.
void TextToComponent(const TPublished &component, const QString &text);

/// Loads the object of that name (the component's own when empty) among several; false when there is none.
bool LoadComponentFromObjectText(const TPublished &component, const QString &text, const QString &name = {});
/// The text with a first line that names this component, whatever it was saved from.
QString EnsureObjectTextHeader(const QString &text, const TPublished &component);
/// The text without what it says of this component.
QString WithoutObject(const QString &text, const TPublished &component);

/// A single value on one line, as it stands in such a text: 'it'#39's', 1.5, [fsBold, fsItalic].
QString ValueToText(const TPropNode &value);
TPropNode TextToValue(const QString &text);
