#pragma once

#include "Engine/Services/Bootable.h"
#include "Engine/Social/IFacebookProfileService.h"

namespace Norvex {

struct BackendFriendsPopulatedEvent : GameEvent<BackendFriendsPopulatedEvent> {
    // The merged answers of all batches; null for a player without friends.
    Dictionary Data = nullptr;
};

// Asks the backend for its data about the player's friends, whenever the social network has listed them.
class BackendFriendsHandler : public AbstractBootableObject {
public:
    static constexpr int32_t DEFAULT_LIMIT_PER_BATCH = 50;

    void Initialize() override;

    static void Describe(TypeDescription<BackendFriendsHandler> type);

protected:
    // Handles the answer to one batch, which may be an error. Returns whether the BackendFriendsPopulatedEvent shall
    // include this answer.
    virtual bool ProcessFriendsData(const Dictionary &data) = 0;

    virtual void OnFriendsPopulated(const FriendsPopulatedEvent &event);
    virtual std::vector<List> SplitFriendsList(const std::vector<std::string> &ids) const;
    virtual void PopulateFriends(const Dictionary &data);
    virtual void DispatchEvent(const Dictionary &data);

    // Returns the ids of the friends at the social network.
    static std::vector<std::string> FriendIds();
    // Asks the backend about these friends, and sends the BackendFriendsPopulatedEvent after the last answer. Late
    // answers to earlier calls are ignored.
    void AskAbout(const std::vector<std::string> &ids);

    std::string asyncOperation;
    // The name of the parameter with the ids of a batch.
    std::string key;
    int32_t limitPerBatch = DEFAULT_LIMIT_PER_BATCH;
    // Further parameters, which are sent with every batch.
    Dictionary otherParameters;

private:
    int32_t round = 0;
    size_t batchCount = 0;
    Dictionary combinedData = nullptr;
};

}
