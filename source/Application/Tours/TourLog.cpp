/*
 * Collects the game's console output and missing text keys, and turns unannounced errors into
 * failures of the tour. The handlers that Listen() registers only store what they get; the failure
 * is thrown later, when the tour calls CheckErrors() after a frame or step.
 */
#include "Application/Tours/TourLog.h"

#include "Engine/UI/Text/TranslationService.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

void TourLog::Listen() {
    {
        const std::lock_guard lock(mutex);
        isListening = true;
    }
    Console::AddHandler(Console::Handler(this, [this](const ConsoleEntry &entry) {
        Add(entry.text, entry.kind != ConsoleKind::Log && entry.kind != ConsoleKind::Warning);
    }));
    Norvex::TranslationService::OnKeyMissing().Add(Delegate<void(std::string_view)>(
        this, [this](std::string_view key) { Add(Format("The text key {0} is missing", key), true); }));
}

void TourLog::Add(const std::string &text, bool isError) {
    const std::lock_guard lock(mutex);
    if (!isListening)
        return;
    entries += text + "\n";
    if (isError)
        newErrors.push_back(text);
}

void TourLog::Stop() {
    const std::lock_guard lock(mutex);
    isListening = false;
    // Errors already in newErrors stay, so the CheckErrors() that follows a kill still finds them.
    entries.clear();
}

void TourLog::CheckErrors() {
    const std::lock_guard lock(mutex);
    // The list is emptied first, so a throw also drops the errors behind the failing one.
    for (const std::string &error : std::exchange(newErrors, {})) {
        bool isAnnounced = false;
        for (const auto &[part, isDue] : announced) {
            // A part that has been met stays announced and goes on excusing repeats. An empty part
            // matches every error.
            if (Contains(error, part)) {
                isAnnounced = true;
                isDue = false;
            }
        }
        if (!isAnnounced)
            throw TourFailure("The game reported an error: " + error);
    }
}

void TourLog::CheckNoneIsDue() const {
    for (const auto &[part, isDue] : announced) {
        if (isDue.Get<bool>())
            throw TourFailure(Format("The expected error \"{0}\" has not come", part));
    }
}

bool TourLog::Has(std::string_view part) const {
    const std::lock_guard lock(mutex);
    return Contains(entries, part);
}

}
