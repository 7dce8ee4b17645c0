/*
 * Splits the ids of the player's friends into batches, sends one backend request per batch and
 * merges the answers into a single event. AskAbout starts a round by resetting the counter and the
 * merged dictionary, which PopulateFriends then updates with each answer until the counter reaches
 * zero. Subclasses decide in ProcessFriendsData which answers are merged.
 */
#include "Engine/Social/BackendFriendsHandler.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "GameServices/Client.h"

namespace Norvex {

void BackendFriendsHandler::Initialize() {
    Services::Event()->AddEventHandler<FriendsPopulatedEvent>(this, &BackendFriendsHandler::OnFriendsPopulated);
}

void BackendFriendsHandler::OnFriendsPopulated(const FriendsPopulatedEvent &) { AskAbout(FriendIds()); }

std::vector<std::string> BackendFriendsHandler::FriendIds() {
    const auto friends = ServiceRef<IFacebookProfileService>()->Friends();
    return friends ? friends->IDs() : std::vector<std::string>();
}

std::vector<List> BackendFriendsHandler::SplitFriendsList(const std::vector<std::string> &ids) const {
    std::vector<List> batches;
    for (size_t index = 0; index < ids.size(); ++index) {
        // With a limit of 50, the indexes 0, 50 and 100 open a batch, so 120 ids give 50, 50 and
        // 20. A limit of zero or less counts as 1, which also avoids a division by zero.
        if (index % std::max(limitPerBatch, 1) == 0)
            batches.emplace_back();
        batches.back().Add(ids[index]);
    }
    return batches;
}

void BackendFriendsHandler::AskAbout(const std::vector<std::string> &ids) {
    const std::vector<List> batches = SplitFriendsList(ids);
    // Holds the full number before the first request goes out, so an early answer can't end the
    // round too soon.
    batchCount = batches.size();
    combinedData = Dictionary();
    // Each call captures its own round number. After a second call round is 2, so answers that
    // captured 1 change neither the new count nor the new data.
    const Delegate<void(const Dictionary &)> onAnswer(this, [this, asked = ++round](const Dictionary &answer) {
        if (asked == round)
            PopulateFriends(answer);
    });
    // Without a batch no answer would arrive to trigger the event, so it is sent here.
    if (batches.empty())
        return DispatchEvent(nullptr);
    for (const List &batch : batches) {
        // A copy for each request keeps the ids of one batch out of otherParameters and out of the
        // other requests.
        const Dictionary parameters = Value(otherParameters).Clone().AsDictionary();
        parameters.Set(key, batch);
        Services::Client()->AsyncOp(asyncOperation, parameters, onAnswer);
    }
}

void BackendFriendsHandler::PopulateFriends(const Dictionary &data) {
    // Counted before the answer is judged, so a rejected answer can't hold back the event.
    --batchCount;
    if (ProcessFriendsData(data)) {
        const Type &type = Type::OfObject(*this);
        // The first record of an id stays; a later one is only logged.
        for (const auto &[id, record] : data) {
            if (!combinedData.Has(id))
                combinedData.Add(id, record);
            else
                Services::GetLogger(type).Info("Duplicate key '{0}' found in '{1}' data.", id, type.Name());
        }
    }
    if (batchCount == 0)
        DispatchEvent(combinedData);
}

void BackendFriendsHandler::DispatchEvent(const Dictionary &data) {
    BackendFriendsPopulatedEvent event;
    event.Data = data;
    Services::Event()->Dispatch(event);
}

void BackendFriendsHandler::Describe(TypeDescription<BackendFriendsHandler> type) {
    using Self = BackendFriendsHandler;
    type.Base<AbstractBootableObject>().Fields<&Self::asyncOperation, &Self::key, &Self::limitPerBatch>();
}
DESCRIBED_TYPE(BackendFriendsHandler, "Norvex.BackendFriendsHandler")

}
