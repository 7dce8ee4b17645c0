/*
 * Rebuilds the lookups of friends, scores, quests and unlocked levels from the progress that the
 * backend sends. Populate empties everything, adds those in the answer, then adds the network's
 * other friends with whatever was known of them before. Add files one friend's progress under each
 * lookup.
 */
#include "Game/Friends/Scores/GameFriends.h"

#include "Game/Friends/Scores/GameUsers.h"
#include "Game/Player/Records/Collections.h"

#include "Engine/Services/Configuration/ConfigReader.h"
#include "Engine/Services/Services.h"
#include "Engine/Social/IFacebookProfileService.h"
#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"

namespace Tarrowby {

using namespace Norvex;

GameUserPtr GameFriends::LocalGameUser() const { return std::make_shared<Tarrowby::LocalGameUser>(); }

// The users belong to the friends map, so the pointers may dangle after the next Populate unless
// the caller also holds the GameUserPtr.
std::vector<const IGameUser *> GameFriends::UnlockedByLevel(int32_t level) const {
    const auto found = unlockedByLevel.find(level);
    return found == unlockedByLevel.end() ? std::vector<const IGameUser *>() : found->second;
}

void GameFriends::Populate(const Dictionary &progressById) {
    // Outlives the reset below. If the network lists A and B but the answer covers only A, then A
    // gets the new progress and B keeps the old, or an empty value if there was none.
    const Dictionary before = knownProgress;
    *this = {};
    for (const auto &[id, progress] : progressById ? progressById : Dictionary())
        Add(std::string(id), progress);
    const auto ofNetwork = ServiceRef<IFacebookProfileService>()->Friends();
    if (!ofNetwork)
        return;
    // Friends already added from the answer are skipped, so newer progress isn't overwritten by
    // older.
    for (const std::string &id : ofNetwork->IDs()) {
        if (!friends.contains(id))
            Add(id, before.Has(id) ? before[id] : Value());
    }
}

// The progress comes from another player's device, so whatever is of a wrong kind is passed over.
void GameFriends::Add(const std::string &id, const Value &progress) {
    // A missing key gives an empty value, which the checks below treat like one of a wrong kind.
    const auto entry = [&](std::string_view key) {
        const Value *found = ConfigReader(progress).Find(key);
        return found ? *found : Value();
    };
    const auto ofNetwork = ServiceRef<IFacebookProfileService>()->Friends();
    const auto user = std::make_shared<GameUser>(GameUser::Of(ofNetwork ? (*ofNetwork)[id].get() : nullptr));
    const Value airship = entry("currentAirship");
    // Set here because the user is blank when the network doesn't know this id.
    user->id = id;
    user->airshipId = airship.IsText() ? airship.AsText() : UnlockedAirships::DEFAULT_AIRSHIP;
    // Add may run only once for an id between resets: emplace keeps the first user, and the plain
    // pointer stored below would outlive the second.
    friends.emplace(id, user);
    knownProgress.Set(id, progress);

    if (const int32_t level = TryConvert<int32_t>(entry("unlockedLevel")).value_or(0); level > 0)
        unlockedByLevel[level].push_back(user.get());
    if (const Value quests = entry("quests"); quests.IsDictionary())
        friendQuests.emplace(id, quests.AsDictionary());
    const Value scores = entry("scores");
    for (const auto &[levelText, scoreValue] : scores.IsDictionary() ? scores.AsDictionary() : Dictionary()) {
        // Levels come as text keys. "12" with the score 3400 is filed as 3400 under level 12; a
        // key that is no number, or a score of 0, is left out.
        const std::optional<int32_t> level = TryParse<int32_t>(levelText);
        if (const int32_t score = TryConvert<int32_t>(scoreValue).value_or(0); level && score > 0)
            scoresByLevel[*level][id] = score;
    }
}

void GameFriends::Describe(TypeDescription<GameFriends> type) { type.Interface<IGameFriends>(); }
DESCRIBED_TYPE(GameFriends, "Tarrowby.GameFriends")

}
