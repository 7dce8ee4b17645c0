#include "Foundation/Files.h"

#include "Foundation/Text.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <fcntl.h>
#include <fstream>
#include <pwd.h>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>

namespace Foundation {

namespace fs = std::filesystem;

[[noreturn]] static void ThrowFailure(const char *action, const fs::path &file, const std::error_code &error) {
    throw FileError("Cannot " + std::string(action) + " " + file.string() + ": " + error.message());
}

static std::error_code LastError() { return {errno, std::generic_category()}; }

std::string ReadFile(const fs::path &file) {
    std::error_code error;
    std::string content;
    struct stat status{};
    // Without O_NONBLOCK, opening a pipe would wait for its writer.
    const int descriptor = open(file.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
    if (descriptor < 0 || fstat(descriptor, &status) != 0)
        error = LastError();
    else if (!S_ISREG(status.st_mode))
        error = std::make_error_code(S_ISDIR(status.st_mode) ? std::errc::is_a_directory : std::errc::not_supported);
    else
        content.resize(size_t(status.st_size));
    for (size_t done = 0; !error && done < content.size();) {
        const ssize_t count = read(descriptor, content.data() + done, content.size() - done);
        if (count > 0)
            done += size_t(count);
        else if (count == 0)
            content.resize(done);
        else if (errno != EINTR)
            error = LastError();
    }
    if (descriptor >= 0)
        close(descriptor);
    if (error)
        ThrowFailure("read", file, error);
    return content;
}

// Creates a file. When this returns without an error, the content is on the disk, not only in a cache.
static std::error_code WriteNewFile(const fs::path &file, ByteView content) {
    const int descriptor = open(file.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
    std::error_code error = descriptor < 0 ? LastError() : std::error_code();
    while (!error && !content.empty()) {
        const ssize_t written = write(descriptor, content.data(), content.size());
        if (written >= 0)
            content = content.subspan(size_t(written));
        else if (errno != EINTR)
            error = LastError();
    }
    if (!error && fsync(descriptor) != 0)
        error = LastError();
    if (descriptor >= 0 && close(descriptor) != 0 && !error)
        error = LastError();
    return error;
}

void WriteFile(const fs::path &file, ByteView content) {
    std::error_code error;
    fs::create_directories(file.parent_path(), error);
    fs::path unfinished = file;
    unfinished += "." + ToText(Uuid::Random());
    // Waits until the content is on the disk. If the file were renamed before that, a crash could leave it empty.
    error = WriteNewFile(unfinished, content);
    if (!error)
        fs::rename(unfinished, file, error);
    if (error) {
        std::error_code ignored;
        fs::remove(unfinished, ignored);
        ThrowFailure("write", file, error);
    }
}

void ReplaceFile(const fs::path &replacement, const fs::path &file, const fs::path &backup) {
    std::error_code error;
    fs::remove(backup, error);
    // The backup is a second name for the old file, so that the file is there at every moment. Not all disks support
    // this.
    fs::create_hard_link(file, backup, error);
    if (error)
        fs::copy_file(file, backup, error);
    if (!error)
        fs::rename(replacement, file, error);
    if (error)
        ThrowFailure("replace", file, error);
}

void CompressToFile(ByteView content, const fs::path &file) { WriteFile(file, GZipCompress(content)); }

Bytes DecompressFromFile(const fs::path &file) { return GZipDecompress(ReadFile(file)); }

void CopyDirectory(const fs::path &source, const fs::path &destination, bool deep) {
    try {
        if (!fs::is_directory(destination))
            ThrowFailure("copy into", destination, std::make_error_code(std::errc::not_a_directory));
        // Listed first, since the destination may lie within the source.
        const std::vector<fs::directory_entry> entries(fs::recursive_directory_iterator(source), {});
        for (const fs::directory_entry &entry : entries) {
            const fs::path name = entry.path().lexically_relative(source);
            if (!deep && (entry.is_directory() || name.has_parent_path()))
                continue;
            if (entry.is_directory())
                fs::create_directory(destination / name);
            else
                fs::copy_file(entry, destination / name);
        }
    } catch (const fs::filesystem_error &error) {
        ThrowFailure("copy", error.path1().empty() ? source : error.path1(), error.code());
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

fs::path ToCanonicalPath(const fs::path &path) { return fs::absolute(path).lexically_normal(); }

bool EqualsPath(const fs::path &left, const fs::path &right) {
    return EqualsIgnoringCase(ToCanonicalPath(left).string(), ToCanonicalPath(right).string());
}

// Returns the folder that the variable names. Returns an empty path if there is none, or if it is relative.
static fs::path FolderInEnvironment(const char *variable) {
    const char *value = std::getenv(variable);
    return value && *value == '/' ? value : fs::path();
}

// The user's home folder, even if the program was started without HOME, such as by a timer.
static fs::path HomeFolder() {
    if (fs::path folder = FolderInEnvironment("HOME"); !folder.empty())
        return folder;
    passwd entry{};
    passwd *user = nullptr;
    std::string texts(1 << 16, '\0');
    getpwuid_r(getuid(), &entry, texts.data(), texts.size(), &user);
    if (!user || *user->pw_dir != '/')
        throw FileError("You have no home folder, and HOME names none");
    return user->pw_dir;
}

fs::path UserFolder(const char *variable, std::string_view usualPlace) {
    const fs::path folder = FolderInEnvironment(variable);
    return (folder.empty() ? HomeFolder() / usualPlace : folder) / "tarrowby";
}

}
