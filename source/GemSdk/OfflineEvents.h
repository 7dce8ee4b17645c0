#pragma once

#include "GemSdk/GemUserEvent.h"

namespace Kelvane::GemSdk {

// The device's copies of events: in the storage directory a file for each, named by its uuid. Copies that cannot be
// read are logged and dropped, and a disk that takes nothing is only logged: the copies then last as long as the
// program.
class OfflineEvents {
public:
    // Others must not become the name of a file.
    static bool IsFileName(std::string_view uuid);

    // Of all that are there.
    std::vector<std::string> Uuids() const;
    // Or none. The same object each time, until another is written.
    GemUserEventPtr ReadEventFromLocalStorage(const std::string &uuid);
    // Whether the file says that very text.
    bool IsWritten(const std::string &uuid, std::string_view json);
    // A Solo event has no copy.
    void WriteEventToLocalStorage(const GemUserEventPtr &evt);
    void Remove(const std::string &uuid);

private:
    struct Copy {
        // As the file has it.
        std::string json;
        // None until it is asked for.
        GemUserEventPtr evt;
    };

    Copy *Find(const std::string &uuid);

    std::map<std::string, Copy> eventCache;
};

}
