#pragma once

#include "Engine/Services/Bootable.h"
#include "Engine/Social/IFacebookProfileService.h"

namespace Norvex {

struct BackendFriendsPopulatedEvent : GameEvent<BackendFriendsPopulatedEvent> {
    // The answers of all batches in one; none for a player without friends.
    Dictionary Data = nullptr;
};

// Asks the backend what it knows of the player's friends, whenever the social network has named them.
class BackendFriendsHandler : public AbstractBootableObject {
public:
    static constexpr int32_t DEFAULT_LIMIT_PER_BATCH = 50;

    void Initialize() override;

    static void Describe(TypeDescription<BackendFriendsHandler> type);

protected:
    // The answer to one batch, which may tell of a failure. Whether it belongs into the event.
    virtual bool ProcessFriendsData(const Dictionary &data) = 0;

    virtual void OnFriendsPopulated(const FriendsPopulatedEvent &event);
    virtual std::vector<List> SplitFriendsList(const std::vector<std::string> &ids) const;
    virtual void PopulateFriends(const Dictionary &data);
    virtual void DispatchEvent(const Dictionary &data);

    // Those of the social network.
    static std::vector<std::string> FriendIds();
    // Begins a round, which ends with the event. What an earlier one still waits for is dropped.
    void AskAbout(const std::vector<std::string> &ids);

    std::string asyncOperation;
    // The parameter that holds the ids of a batch.
    std::string key;
    int32_t limitPerBatch = DEFAULT_LIMIT_PER_BATCH;
    // Sent with every batch.
    Dictionary otherParameters;

private:
    int32_t round = 0;
    size_t batchCount = 0;
    Dictionary combinedData = nullptr;
};

}
