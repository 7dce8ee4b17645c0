#include "Foundation/Files.h"

#include "Foundation/Text.h"

#include <algorithm>
#include <cerrno>
#include <fstream>
#include <system_error>

namespace Foundation {

namespace fs = std::filesystem;

[[noreturn]] static void ThrowFailure(const char *action, const fs::path &file, const std::error_code &error) {
    throw FileError("Cannot " + std::string(action) + " " + file.string() + ": " + error.message());
}

static std::error_code LastError() { return {errno, std::generic_category()}; }

std::string ReadFile(const fs::path &file) {
    std::error_code error;
    std::string content;
    if (const auto size = fs::file_size(file, error); !error)
        content.resize(size);
    else
        ThrowFailure("read", file, error);
    if (!std::ifstream(file, std::ios::binary).read(content.data(), std::streamsize(content.size())))
        ThrowFailure("read", file, LastError());
    return content;
}

void WriteFile(const fs::path &file, ByteView content) {
    std::error_code error;
    fs::create_directories(file.parent_path(), error);
    fs::path unfinished = file;
    unfinished += "." + ToText(Uuid::Random());
    std::ofstream stream(unfinished, std::ios::binary);
    stream << content.Text();
    stream.close();
    error = stream ? std::error_code() : LastError();
    if (!error)
        fs::rename(unfinished, file, error);
    if (error) {
        std::error_code ignored;
        fs::remove(unfinished, ignored);
        ThrowFailure("write", file, error);
    }
}

bool TouchFile(const fs::path &file) {
    std::error_code error;
    if (!fs::exists(file, error))
        return std::ofstream(file).good();
    fs::last_write_time(file, fs::file_time_type::clock::now(), error);
    return !error;
}

bool IsEmptyDirectory(const fs::path &directory) {
    const fs::recursive_directory_iterator entries(directory);
    return std::all_of(begin(entries), end(entries),
                       [](const fs::directory_entry &entry) { return entry.is_directory(); });
}

bool EqualsPath(const fs::path &left, const fs::path &right) {
    const auto canonical = [](const fs::path &path) { return fs::absolute(path).lexically_normal().string(); };
    return EqualsIgnoringCase(canonical(left), canonical(right));
}

}
