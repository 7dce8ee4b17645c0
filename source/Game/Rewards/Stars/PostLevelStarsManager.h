#pragma once

#include "Engine/Utilities/Observable.h"
#include "Foundation/Object.h"

namespace Tarrowby {

class AbstractTweenerBinder;

// The stars of the level that was just finished, and the objects that show them.
class IPostLevelStarsManager {
public:
    virtual ~IPostLevelStarsManager() = default;

    // The stars in order. The screen fills and empties this list; destroyed stars are skipped.
    virtual std::vector<Ref<AbstractTweenerBinder>> &TweenerStars() = 0;
    virtual void SetStarsActive(bool active) = 0;
    // Draws only the first numStars stars.
    virtual void ShowPostLevelStars(int32_t numStars) = 0;

    // How many stars a level can give.
    virtual int32_t NumStars() const = 0;
    // The earned stars. SetEarnedStars limits them to the size of TweenerStars(), and always notifies the listeners.
    virtual int32_t EarnedStars() const = 0;
    virtual void SetEarnedStars(int32_t stars) = 0;
    virtual void AddListener(const Action &action) = 0;
    virtual void RemoveListener(const Action &action) = 0;
};

class PostLevelStarsManager final : public IPostLevelStarsManager, public Norvex::Observable {
public:
    struct Config {
        int32_t numStars = 0;
    };

    explicit PostLevelStarsManager(const Config &config) : numStars(config.numStars) {}
    static void Describe(TypeDescription<PostLevelStarsManager> type);

    std::vector<Ref<AbstractTweenerBinder>> &TweenerStars() override { return tweenerStars; }
    void SetStarsActive(bool active) override;
    void ShowPostLevelStars(int32_t shown) override;

    int32_t NumStars() const override { return numStars; }
    int32_t EarnedStars() const override { return earnedStars; }
    void SetEarnedStars(int32_t stars) override;
    void AddListener(const Action &action) override;
    void RemoveListener(const Action &action) override;

private:
    const int32_t numStars;
    std::vector<Ref<AbstractTweenerBinder>> tweenerStars;
    int32_t earnedStars = 0;
    std::vector<std::pair<Action, Connection>> actions;
};

}
