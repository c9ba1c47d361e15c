-- When they were made was not kept: they count as made on their day.
UPDATE rozrach SET alocaltime = data WHERE data > '1970-01-02' AND alocaltime > data;
