#pragma once

#include "PublishedProps.h"

#include "platform/data/EError.h"

// Published properties as XML: under the root FORM an element named after the class, in it one element per property
// that differs from a newly made object's. A collection's items stand in an element "CollectionItems.".

class EObjectReaderWriterError : public EError
{
public:
    using EError::EError;
};

QString ObjectToXML(const TPublished &object);
/// Does nothing when the text tells of another class. A damaged one raises EObjectReaderWriterError and changes
/// nothing.
void XMLToObject(const TPublished &object, const QString &xml);
