-- Forms of events, kept by version; the number at the end of its name tells which version is the newest.

DELIMITER //

CREATE OR REPLACE PROCEDURE xml_form_values_tools(p_action varchar(100), p_model varchar(100), p_owner_guid varchar(38),
                                                  p_ver_from varchar(50), p_ver_to varchar(50), p6 varchar(255))
BEGIN
  CASE p_action
  WHEN 'CLONE_VER' THEN
    INSERT INTO xml_form_values (GUID, Model, IsDef, Ver, Parent_GUID, Pak_FieldName, Pak_DataType, Pak_FieldType,
                                 ftString, ftBlob, ftInteger, ftFloat, ftDateTime)
      SELECT _New_GUID(), Model, IsDef, p_ver_to, Parent_GUID, Pak_FieldName, Pak_DataType, Pak_FieldType,
             ftString, ftBlob, ftInteger, ftFloat, ftDateTime
      FROM xml_form_values
      WHERE Model = p_model AND Parent_GUID = p_owner_guid AND IsDef = 0 AND Ver = p_ver_from
        AND NOT EXISTS (SELECT 1 FROM xml_form_values n
                        WHERE n.Model = p_model AND n.Parent_GUID = p_owner_guid AND n.IsDef = 0 AND n.Ver = p_ver_to);
  WHEN 'SELECT_VALUES' THEN
    SELECT Pak_FieldName, Pak_FieldType, Ver AS ver, ftString, ftBlob, ftInteger, ftFloat, ftDateTime
    FROM xml_form_values
    WHERE Model = p_model AND Parent_GUID = p_owner_guid AND IsDef = 0
      AND Ver = (SELECT v.Ver FROM xml_form_values v
                 WHERE v.Model = p_model AND v.Parent_GUID = p_owner_guid AND v.IsDef = 0
                 ORDER BY CAST(CONCAT('0', REGEXP_SUBSTR(v.Ver, '\\d+$')) AS UNSIGNED) DESC, v.Ver DESC LIMIT 1)
    ORDER BY Pak_FieldName;
  ELSE
    CALL _Raise_Unknown_Action('xml_form_values_tools', p_action);
  END CASE;
END //

DELIMITER ;
