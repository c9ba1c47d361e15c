-- Both columns would be called "MwSt.".
UPDATE lang_translations SET tostr = 'MwSt.-Betrag' WHERE to_lang = 'de' AND fromstr = 'Kwota VAT' AND object_name = '' AND tostr = 'MwSt.';
