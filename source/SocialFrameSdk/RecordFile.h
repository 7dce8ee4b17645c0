#pragma once

#include "CommonSdk/Logging/Logger.h"
#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Files.h"

namespace Kelvane::SocialFrameSdk {

// The local copy of a record, as JSON in one file. If the file is missing or damaged, the default record is used.
// Failures to write are only logged: the record is then kept in memory alone.
template <typename Record>
class RecordFile {
public:
    using RecordPtr = std::shared_ptr<const Record>;

    // The name is for the log, such as "social record".
    RecordFile(std::filesystem::path file, std::string name, CommonSdk::Logger &log)
        : file(std::move(file)), name(std::move(name)), log(log) {
        wasFound = TryRead();
        if (!wasFound)
            Save(std::make_shared<const Record>());
    }

    // Whether an earlier run had left a record that could be read.
    bool WasFound() const { return wasFound; }
    const RecordPtr &Load() const { return cached; }

    void Save(RecordPtr record) {
        cached = std::move(record);
        try {
            WriteFile(file, CommonSdk::ToJson(*cached));
        } catch (const Error &error) {
            log.Warn("Could not save {0} file {1}: {2}", name, file.string(), error.Message());
        }
    }

    void Clear() {
        cached = std::make_shared<const Record>();
        std::error_code error;
        std::filesystem::remove(file, error);
        if (error)
            log.Warn("Could not delete {0} file {1}: {2}", name, file.string(), error.message());
    }

private:
    bool TryRead() {
        if (std::error_code ignored; !std::filesystem::exists(file, ignored))
            return false;
        try {
            const auto read = CommonSdk::FromJson<std::optional<Record>>(ReadFile(file));
            cached = std::make_shared<const Record>(read.value_or(Record()));
            return read.has_value();
        } catch (const Error &error) {
            log.Warn("Could not read {0} file {1}: {2}", name, file.string(), error.Message());
            return false;
        }
    }

    const std::filesystem::path file;
    const std::string name;
    CommonSdk::Logger &log;
    RecordPtr cached;
    bool wasFound = false;
};

}
