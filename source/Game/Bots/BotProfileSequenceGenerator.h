#pragma once

#include "Game/Bots/IBotProfile.h"
#include "Game/Player/StoredKey.h"

#include "Engine/State/UntypedDictionaryWrapper.h"

namespace Tarrowby {

// Hands the bots of an event their profiles, in an order that is drawn once and kept in the event's state. So the bots
// keep their faces after a restart, and the next group of bots has new ones.
class BotProfileSequenceGenerator final : public Norvex::IStateWrapper {
public:
    explicit BotProfileSequenceGenerator(const Foundation::Dictionary &stateData) : IStateWrapper(stateData) {}

    // With reset, draws a new order of the profiles; otherwise uses the stored one.
    void Initialize(bool reset);
    // Replaces the profiles with those after them in the sequence. Without advanceSequence, starts with the same
    // profile as last time.
    void CreateBotProfiles(int32_t numberOfBots, bool advanceSequence);
    // Null beyond those that were created.
    std::shared_ptr<IBotProfile> GetBotProfile(int32_t index) const;

private:
    STORED_KEY(BotProfileSeed, "botProfileSeed", int32_t, 0, WriteBack);
    STORED_KEY(NumBotProfiles, "numBotProfiles", int32_t, 0, WriteBack);
    STORED_KEY(BotProfilePos, "botProfilePos", int32_t, 0, WriteBack);

    std::vector<int32_t> sequence;
    std::vector<std::shared_ptr<IBotProfile>> profiles;
};

}
