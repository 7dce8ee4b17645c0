#pragma once

#include "Application/Tours/TourVocabulary.h"
#include "Foundation/Target.h"

#include <mutex>

namespace Tarrowby {

// Hears what the game logs, on any thread, and tells the errors that the tour has announced from all others. A missing
// text counts as an error.
class TourLog final : public Target {
public:
    // The announcements are kept in this tree: by a part of the error's text, whether it is still to come.
    explicit TourLog(Dictionary announced) : announced(std::move(announced)) {}
    ~TourLog() override { EndLife(); }

    // Until the process state is reset.
    void Listen();
    // Hears no more until it listens again. Of what it has heard, only errors still count.
    void Stop();

    void Announce(const std::string &part, bool mustCome) { announced.Set(part, mustCome); }
    // A TourFailure for the first error since the last call that was not announced.
    void CheckErrors();
    // A TourFailure for one that had to come and has not.
    void CheckNoneIsDue() const;
    // In any entry since the tour began, or was killed.
    bool Has(std::string_view part) const;

private:
    void Add(const std::string &text, bool isError);

    const Dictionary announced;
    mutable std::mutex mutex;
    bool isListening = false;
    std::string entries;
    std::vector<std::string> newErrors;
};

}
