// Stands for the precompiled headers: they are compiled with it, once, and shared by the layers.
