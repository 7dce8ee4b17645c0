#pragma once

#include "GemSdk/GemUserEvent.h"

namespace Kelvane::GemSdk {

// The device's copies of events, each in a file of the storage directory that is named by the uuid. If the device has
// changed an event, the last copy that the service confirmed is kept in a folder of its own. Unreadable copies are
// logged and dropped. Failures to write are only logged: the copies then last as long as the program.
class OfflineEvents {
public:
    // False for a uuid that must not become the name of a file.
    static bool IsFileName(std::string_view uuid);

    // The uuids of all copies.
    std::vector<std::string> Uuids() const;
    // Returns the device's copy of the event, or null if there is none. The object stays the same until another copy is
    // written.
    GemUserEventPtr ReadEventFromLocalStorage(const std::string &uuid);
    // Whether the device's copy of the event has exactly this text.
    bool IsWritten(const std::string &uuid, std::string_view json);
    // Stores an event as the service has sent it. Does nothing for Solo events, of which the device keeps no copies.
    void WriteEventToLocalStorage(const GemUserEventPtr &evt);
    // Stores a change that the service doesn't know yet.
    void WriteChange(const GemUserEventPtr &evt);
    // Called when the service has accepted this copy, but the event has been changed since.
    void NoteConfirmed(const GemUserEvent &evt);
    bool IsChanged(const std::string &uuid);
    // The last copy that the service confirmed, or null. Returns a new object each time.
    GemUserEventPtr LastConfirmed(const std::string &uuid);
    GemTime ConfirmedAt(const std::string &uuid);
    void Remove(const std::string &uuid);

private:
    struct Copy {
        // The text of the file.
        std::string json;
        // The event that `json` holds. Null until it is needed.
        GemUserEventPtr evt;
        // The text that the service confirmed last. Empty if `json` hasn't changed since.
        std::string confirmed;
        // The UpdatedAt of the copy that the service confirmed last. If missing, ConfirmedAt reads it from that copy.
        GemTime confirmedAt;
    };

    Copy *Find(const std::string &uuid);
    static void Write(Copy &copy, const GemUserEventPtr &evt);
    static void KeepConfirmed(Copy &copy, const std::string &uuid, std::string json);

    std::map<std::string, Copy> eventCache;
};

}
