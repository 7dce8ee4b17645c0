#pragma once

#include "Application/Tours/TourVocabulary.h"
#include "Foundation/Target.h"

#include <mutex>

namespace Tarrowby {

// Listens to the game's log on all threads, and looks for errors that the tour has not announced. A text key that isn't
// found counts as an error.
class TourLog final : public Target {
public:
    // `announced` holds a part of each expected error's text, and whether that error must still come.
    explicit TourLog(Dictionary announced) : announced(std::move(announced)) {}
    ~TourLog() override { EndLife(); }

    // Listens until ResetProcessState() is called.
    void Listen();
    // Stops listening until Listen() is called again. Forgets the entries that Has() searches, but not the errors that
    // CheckErrors() reports.
    void Stop();

    void Announce(const std::string &part, bool mustCome) { announced.Set(part, mustCome); }
    // Throws a TourFailure for the first unannounced error since the last call.
    void CheckErrors();
    // Throws a TourFailure for an announced error that had to come and has not.
    void CheckNoneIsDue() const;
    // Whether any entry since the tour began, or since the game was last killed, has this text.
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
