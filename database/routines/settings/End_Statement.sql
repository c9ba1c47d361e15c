-- A connection at work in a routine bears the name of its owner, and nobody else may end what it does. This routine
-- has the same one.
-- Workstations: call
CREATE OR REPLACE PROCEDURE End_Statement(p_connection bigint)
  KILL QUERY p_connection;
