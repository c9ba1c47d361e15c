// A silo program's library that gives back what it was given last. The test names the file it keeps that in.

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

extern "C" __attribute__((visibility("default"))) void ImportToSilosy(const char *packet)
{
    std::ofstream(std::getenv("SILO_FILE")) << packet;
}

extern "C" __attribute__((visibility("default"))) void ExportFromSilosy(const char16_t **packet)
{
    static std::u16string text;
    std::ostringstream kept;
    kept << std::ifstream(std::getenv("SILO_FILE")).rdbuf();
    const std::string bytes = kept.str();
    text = std::filesystem::path(std::u8string(bytes.begin(), bytes.end())).u16string();
    *packet = text.c_str();
}
