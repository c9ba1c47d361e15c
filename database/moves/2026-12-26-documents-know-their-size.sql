-- Documents were stored without their size.
UPDATE dokumenty SET bajty = LENGTH(dokument), aLocalTime = aLocalTime WHERE bajty IS NULL;
