#pragma once

#include "Game/Analytics/AnalyticsEventsHandler.h"

#include <map>

namespace Tarrowby {

struct LoadingEvent;

// Measures how long named loadings take (LoadingEvent), and the time between two of them. Once the game has loaded, it
// also reports the player's settings and balance.
class LoadingAnalyticsEventsHandler final : public AbstractAnalyticsEventsHandler {
public:
    // The time from the beginning of one loading to the end of another.
    struct LoadTimePair {
        std::string ToString() const { return startingLoadName + "_" + endingLoadName; }
        static void Describe(TypeDescription<LoadTimePair> type);

        std::string startingLoadName;
        std::string endingLoadName;
    };

    void Initialize() override;

    void LoadingStart(const std::string &name);
    // Ends this loading, and reports how long it took. If it is the end of a LoadTimePair whose first loading is still
    // running, ends that one, too, and reports the pair's time.
    void LoadingEnd(const std::string &name);
    // How many milliseconds ago the player began to connect with the social network. Only the first call returns it,
    // the next ones 0.
    int64_t GetSocialConnectTime();

    static void Describe(TypeDescription<LoadingAnalyticsEventsHandler> type);

private:
    void PlayButtonClicked() { LoadingStart("HitPlay"); }
    void OnLoadingEvent(LoadingEvent &event);
    void OnLoadWorld();
    void OnFirstRoundStart() { LoadingEnd("LevelStart"); }
    void OnAppInitEnd();

    bool IsRunning(std::string_view name) const { return activeLoadTimes.contains(name); }
    // The duration in milliseconds; null if this loading isn't running.
    std::optional<int64_t> Stop(std::string_view name);
    void Tell(const std::string &what, std::optional<int64_t> milliseconds) const;
    void DispatchAppConfigEvent(const std::string &name, bool isOn) const;

    std::vector<LoadTimePair> trackedTimeSpans;
    // The running loadings by name, with their start in Unix milliseconds.
    std::map<std::string, int64_t, std::less<>> activeLoadTimes;
};

}
