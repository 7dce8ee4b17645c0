/*
 * Keeps copies of events in memory and on disk, so that changes survive until the service has
 * accepted them. WriteEventToLocalStorage stores an event as confirmed, while WriteChange stores a
 * change and first sets the earlier text aside in "confirmed". A non-empty "confirmed" is thus the
 * mark of a changed event. Lookups go through Find, which loads files into eventCache when they
 * are first needed. A copy that can't be read is dropped, and a failed write is only logged.
 */
#include "GemSdk/OfflineEvents.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Files.h"

#include <fstream>
#include <set>

namespace Kelvane::GemSdk {

namespace {

namespace fs = std::filesystem;

CommonSdk::Logger &LogOfCopies() {
    static CommonSdk::Logger &log = CommonSdk::LoggerManager::GetLogger("Kelvane.GemSdk.GemService");
    return log;
}

fs::path ConfirmedFile(std::string_view uuid) { return GemUserEvent::StorageDirectory() / "confirmed" / uuid; }

bool IsKept(const GemUserEvent &evt) {
    return evt.Category() != GemEventCategory::Solo && OfflineEvents::IsFileName(evt.Uuid);
}

// Like WriteFile, but doesn't wait for the disk. Otherwise each change would hold the game up twice: before it is sent,
// and when the service has answered.
void WriteUnhurried(const fs::path &file, std::string_view content) {
    std::error_code error;
    fs::create_directories(file.parent_path(), error);
    // The text goes into a file beside the real one, which only the rename replaces, so a failed
    // write leaves the old copy whole. Errors of the last flush show only after close.
    fs::path unfinished = file;
    unfinished += ".unfinished";
    std::ofstream stream(unfinished, std::ios::binary | std::ios::trunc);
    stream << content;
    stream.close();
    if (stream)
        fs::rename(unfinished, file, error);
    if (!stream || error) {
        fs::remove(unfinished, error);
        throw FileError("Could not write " + file.string());
    }
}

}

bool OfflineEvents::IsFileName(std::string_view uuid) {
    constexpr std::string_view digits = "0123456789", letters = "abcdefghijklmnopqrstuvwxyz",
                               capitals = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    return !uuid.empty() && std::ranges::all_of(uuid, [&](char character) {
        return digits.find(character) != digits.npos || letters.find(character) != letters.npos ||
               capitals.find(character) != capitals.npos || character == '-' || character == '_';
    });
}

std::vector<std::string> OfflineEvents::Uuids() const {
    std::set<std::string> uuids;
    for (const auto &[uuid, copy] : eventCache)
        uuids.insert(uuid);
    std::error_code error;
    for (fs::directory_iterator file(GemUserEvent::StorageDirectory(), error), end; !error && file != end;
         file.increment(error))
        if (file->is_regular_file(error))
            uuids.insert(file->path().filename().string());
    return {uuids.begin(), uuids.end()};
}

OfflineEvents::Copy *OfflineEvents::Find(const std::string &uuid) {
    if (const auto known = eventCache.find(uuid); known != eventCache.end())
        return &known->second;
    const fs::path file = GemUserEvent::OfflineFilepathBuilder(uuid);
    if (std::error_code error; !fs::exists(file, error))
        return nullptr;
    try {
        Copy copy;
        copy.json = ReadFile(file);
        // If this file exists but can't be read, the whole copy goes. Without it, a change that
        // isn't accepted yet would pass for confirmed.
        if (std::error_code error; fs::exists(ConfirmedFile(uuid), error))
            copy.confirmed = ReadFile(ConfirmedFile(uuid));
        return &(eventCache[uuid] = std::move(copy));
    } catch (const Error &) {
        LogOfCopies().Warn(std::current_exception(), "Dropped the unreadable copy of event {0}", uuid);
        Remove(uuid);
        return nullptr;
    }
}

GemUserEventPtr OfflineEvents::ReadEventFromLocalStorage(const std::string &uuid) {
    Copy *const copy = Find(uuid);
    if (!copy || copy->evt)
        return copy ? copy->evt : nullptr;
    try {
        const auto evt = std::make_shared<GemUserEvent>(CommonSdk::FromJson<GemUserEvent>(copy->json));
        // A write that was cut short can leave a file "abc.unfinished", which Uuids lists too. Its
        // text is that of event "abc", so the names differ and it is dropped.
        if (evt->Uuid != uuid || !IsFileName(uuid))
            throw FormatError("It is the copy of another event");
        return copy->evt = evt;
    } catch (const Error &) {
        LogOfCopies().Warn(std::current_exception(), "Dropped the damaged copy of event {0}", uuid);
        Remove(uuid);
        return nullptr;
    }
}

bool OfflineEvents::IsWritten(const std::string &uuid, std::string_view json) {
    const Copy *const copy = Find(uuid);
    return copy && copy->json == json;
}

void OfflineEvents::WriteEventToLocalStorage(const GemUserEventPtr &evt) {
    if (!IsKept(*evt))
        return;
    // Loads a copy that is only on disk. Otherwise the next line would make an empty one, and an
    // old confirmed file would stay and mark the event as changed after a restart.
    Find(evt->Uuid);
    Copy &copy = eventCache[evt->Uuid];
    Write(copy, evt);
    copy.confirmedAt = evt->UpdatedAt;
    // Comes after Write: if the game stops in between, the event still counts as changed.
    if (std::error_code error; !std::exchange(copy.confirmed, "").empty())
        fs::remove(ConfirmedFile(evt->Uuid), error);
}

void OfflineEvents::WriteChange(const GemUserEventPtr &evt) {
    if (!IsKept(*evt))
        return;
    Find(evt->Uuid);
    Copy &copy = eventCache[evt->Uuid];
    // Only the first change sets the earlier text aside: with A confirmed and then changes B and
    // C, "confirmed" stays A. This must precede Write, which replaces copy.json.
    if (copy.confirmed.empty() && !copy.json.empty())
        KeepConfirmed(copy, evt->Uuid, copy.json);
    Write(copy, evt);
}

void OfflineEvents::NoteConfirmed(const GemUserEvent &evt) {
    if (Copy *const copy = IsKept(evt) ? Find(evt.Uuid) : nullptr) {
        // Only the confirmed text moves on; copy.json and copy.evt stay, so the event still counts
        // as changed.
        KeepConfirmed(*copy, evt.Uuid, evt.ToString());
        copy->confirmedAt = evt.UpdatedAt;
    }
}

void OfflineEvents::KeepConfirmed(Copy &copy, const std::string &uuid, std::string json) {
    // Set before the file is written, so that IsChanged holds in this run even if the disk fails.
    copy.confirmed = std::move(json);
    try {
        WriteUnhurried(ConfirmedFile(uuid), copy.confirmed);
    } catch (const Error &) {
        LogOfCopies().Warn(std::current_exception(), "Could not keep what was confirmed of event {0}", uuid);
    }
}

bool OfflineEvents::IsChanged(const std::string &uuid) {
    const Copy *const copy = Find(uuid);
    return copy && !copy->confirmed.empty();
}

GemUserEventPtr OfflineEvents::LastConfirmed(const std::string &uuid) {
    const Copy *const copy = Find(uuid);
    if (!copy || copy->json.empty())
        return nullptr;
    try {
        // Parsed anew on each call, so changing the result doesn't touch copy.evt.
        return std::make_shared<GemUserEvent>(
            CommonSdk::FromJson<GemUserEvent>(copy->confirmed.empty() ? copy->json : copy->confirmed));
    } catch (const Error &) {
        LogOfCopies().Warn(std::current_exception(), "What was confirmed of event {0} is damaged", uuid);
        return nullptr;
    }
}

GemTime OfflineEvents::ConfirmedAt(const std::string &uuid) {
    Copy *const copy = Find(uuid);
    // A copy that Find has loaded has no time yet; it is parsed once and then remembered.
    if (copy && !copy->confirmedAt)
        if (const GemUserEventPtr confirmed = LastConfirmed(uuid))
            copy->confirmedAt = confirmed->UpdatedAt;
    return copy ? copy->confirmedAt : GemTime();
}

void OfflineEvents::Write(Copy &copy, const GemUserEventPtr &evt) {
    copy.evt = evt;
    std::string json = evt->ToString();
    if (json == copy.json)
        return;
    try {
        WriteUnhurried(evt->OfflineFilepath(), json);
        // Noted only once the file is written, so after a failure IsWritten denies the new text
        // and the next Write tries again.
        copy.json = std::move(json);
    } catch (const Error &) {
        LogOfCopies().Warn(std::current_exception(), "Could not keep a copy of event {0}", evt->Uuid);
    }
}

void OfflineEvents::Remove(const std::string &uuid) {
    eventCache.erase(uuid);
    std::error_code error;
    fs::remove(ConfirmedFile(uuid), error);
    // To fs::remove, an absent file is no error, so nothing is logged for it.
    fs::remove(GemUserEvent::OfflineFilepathBuilder(uuid), error);
    if (error)
        LogOfCopies().Warn("Could not remove the copy of event {0}: {1}", uuid, error.message());
}

}
