#pragma once

#include "Game/Analytics/AnalyticsEventsHandler.h"

#include <map>

namespace Tarrowby {

struct LoadingEvent;

// Measures how long named loadings take (LoadingEvent), and what lies between two of them. Once the game is there, it
// also tells the player's settings and balance.
class LoadingAnalyticsEventsHandler final : public AbstractAnalyticsEventsHandler {
public:
    // From the beginning of one to the end of another.
    struct LoadTimePair {
        std::string ToString() const { return startingLoadName + "_" + endingLoadName; }
        static void Describe(TypeDescription<LoadTimePair> type);

        std::string startingLoadName;
        std::string endingLoadName;
    };

    void Initialize() override;

    void LoadingStart(const std::string &name);
    // A beginning that ends a pair is used up by it.
    void LoadingEnd(const std::string &name);
    // In milliseconds since the player began to connect with the social network. It is told once; 0 otherwise.
    int64_t GetSocialConnectTime();

    static void Describe(TypeDescription<LoadingAnalyticsEventsHandler> type);

private:
    void PlayButtonClicked() { LoadingStart("HitPlay"); }
    void OnLoadingEvent(LoadingEvent &event);
    void OnLoadWorld();
    void OnFirstRoundStart() { LoadingEnd("LevelStart"); }
    void OnAppInitEnd();

    bool IsRunning(std::string_view name) const { return activeLoadTimes.contains(name); }
    // None where it isn't running.
    std::optional<int64_t> Stop(std::string_view name);
    void Tell(const std::string &what, std::optional<int64_t> milliseconds) const;
    void DispatchAppConfigEvent(const std::string &name, bool isOn) const;

    std::vector<LoadTimePair> trackedTimeSpans;
    // When they began, in Unix milliseconds.
    std::map<std::string, int64_t, std::less<>> activeLoadTimes;
};

}
