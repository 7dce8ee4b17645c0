#include "StandIns/Backend/Archive.h"

#include "Foundation/Errors.h"

#include <zip.h>

#include <memory>

namespace StandIns {

static void CheckArchiving(bool hasWorked) {
    if (!hasWorked)
        throw Error("An archive could not be written");
}

static void AddToArchive(zip_t *archive, const std::string &name, const std::string &content) {
    zip_source_t *source = zip_source_buffer(archive, content.data(), content.size(), 0);
    const zip_int64_t index = zip_file_add(archive, name.c_str(), source, ZIP_FL_ENC_UTF_8);
    if (index < 0)
        zip_source_free(source);
    CheckArchiving(index >= 0);
    // The library writes local time, so this is noon of 1 January 2000 in whatever zone the machine is.
    std::tm noon{.tm_hour = 12, .tm_mday = 1, .tm_year = 100, .tm_isdst = -1};
    CheckArchiving(zip_file_set_mtime(archive, zip_uint64_t(index), std::mktime(&noon), 0) == 0);
}

std::string MakeArchive(const FileSet &files) {
    // The library writes nothing if there are no files. An empty archive is just this end record.
    if (files.empty())
        return "PK\5\6" + std::string(18, '\0');

    const std::unique_ptr<zip_source_t, decltype(&zip_source_free)> memory(
        zip_source_buffer_create(nullptr, 0, 0, nullptr), &zip_source_free);
    std::unique_ptr<zip_t, decltype(&zip_discard)> archive(zip_open_from_source(memory.get(), ZIP_TRUNCATE, nullptr),
                                                           &zip_discard);
    CheckArchiving(archive != nullptr);
    // The archive has taken the memory over, but it is still read below.
    zip_source_keep(memory.get());
    for (const auto &[name, content] : files)
        AddToArchive(archive.get(), name, content);
    CheckArchiving(zip_close(archive.get()) == 0);
    static_cast<void>(archive.release());

    zip_stat_t written;
    CheckArchiving(zip_source_stat(memory.get(), &written) == 0 && zip_source_open(memory.get()) == 0);
    std::string bytes(written.size, '\0');
    const zip_int64_t count = zip_source_read(memory.get(), bytes.data(), bytes.size());
    zip_source_close(memory.get());
    CheckArchiving(count == zip_int64_t(bytes.size()));
    return bytes;
}

}
