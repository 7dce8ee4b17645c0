/*
 * Draws a shuffled order of bot ids from a seed, and turns a stretch of it into profiles. Seed,
 * count and position are stored, but the order itself is rebuilt from them, so Initialize must run
 * before CreateBotProfiles, which otherwise gives all bots the id -1. A profile has its name from
 * the start and its portrait once the provider calls back.
 */
#include "Game/Bots/BotProfileSequenceGenerator.h"

#include "Game/Bots/BotProfileProvider.h"
#include "Game/Configuration/ClientUtils.h"

#include "Engine/Utilities/Randomizer.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Time.h"

#include <algorithm>
#include <numeric>

namespace Tarrowby {

namespace {

// Guards against a damaged state.
constexpr int32_t MOST_BOT_PROFILES = 100'000;

// A bot's name and portrait. If the portrait can't be loaded, the default one takes its place.
class BotProfile final : public IBotProfile, public Target {
public:
    BotProfile(BotProfileProvider &provider, int32_t id) : id(id), name(provider.GetName(id)) {
        const Ref<Sprite> fallback = provider.DefaultImage();
        // The fallback is held by reference count until the answer comes, and a failure goes
        // through OnLoaded too, so that those who wait are called either way.
        provider.GetPicture(id, Delegate(this, &BotProfile::OnLoaded),
                            {this, [this, fallback](const std::string &) { OnLoaded(fallback.Get()); }});
    }

    int32_t Id() const override { return id; }
    const std::string &DisplayName() const override { return name; }
    bool ProfileSpriteLoaded() const override { return sprite.has_value(); }
    void WhenProfileSpriteLoaded(Delegate<void(Sprite *)> callback) override {
        if (sprite)
            return callback(sprite->Get());
        AddOnce(OnProfileLoadComplete, callback);
    }

private:
    void OnLoaded(Sprite *loaded) {
        // Stored before the signal is raised, so a listener that asks again meanwhile is answered
        // at once.
        sprite.emplace(loaded);
        RaiseProfileLoadComplete(loaded);
    }

    const int32_t id;
    const std::string name;
    std::optional<Ref<Sprite>> sprite;
};

}

void BotProfileSequenceGenerator::Initialize(bool reset) {
    if (reset) {
        SetBotProfileSeed(int32_t(ClientUtils::UserHash() * uint32_t(Clock::Current().UnixMilliseconds())));
        // The count is stored with the seed because the shuffle depends on both: another number of
        // names would change the order of a running event.
        SetNumBotProfiles(Norvex::ServiceRef<BotProfileProvider>()->Count());
    }
    sequence.resize(std::clamp(NumBotProfiles(), 0, MOST_BOT_PROFILES));
    std::iota(sequence.begin(), sequence.end(), 0);
    Norvex::Randomizer(BotProfileSeed()).ShuffleList(sequence);
}

void BotProfileSequenceGenerator::CreateBotProfiles(int32_t numberOfBots, bool advanceSequence) {
    // Needs the old profiles, so it comes before they are cleared. After a restart there are none
    // yet, and the position stays.
    if (advanceSequence)
        SetBotProfilePos(BotProfilePos() + int32_t(profiles.size()));
    profiles.clear();
    for (int32_t bot = 0; bot < numberOfBots; ++bot) {
        // Wraps around at the end: with 5 ids, position 3 and 4 bots, the places are 3, 4, 0 and
        // 1. The id -1 stands for the default name and image.
        const int32_t id = sequence.empty() ? -1 : sequence[uint32_t(BotProfilePos() + bot) % sequence.size()];
        profiles.push_back(std::make_shared<BotProfile>(*Norvex::ServiceRef<BotProfileProvider>(), id));
    }
}

std::shared_ptr<IBotProfile> BotProfileSequenceGenerator::GetBotProfile(int32_t index) const {
    return index >= 0 && index < std::ssize(profiles) ? profiles[index] : nullptr;
}

}
