#pragma once

#include "Game/Teams/Gifts/GiftActions.h"

#include "Engine/UI/Text/TextWidgets.h"
#include "Hostside/Canvas/Dropdown.h"

namespace Norvex {
struct GemModelsUpdatedEvent;
}

// Controls for testers. Don't put ProcessSearchedGiftRequests on the same object as a gift widget that players use: the
// widget would then act on the tester's choice, not on its own request.
namespace Tarrowby {

class IGemModel;

// Lets a tester pick one of the gift requests that the last search has found.
class ProcessSearchedGiftRequests final : public Norvex::PopupWidget {
public:
    ClubsSdk::ClubGiftRequest Request;

    void CheckGiftRequest();
    void OnChangeSearchedGiftRequest();

    static void Describe(TypeDescription<ProcessSearchedGiftRequests> type);

protected:
    void OnCreated() override;

private:
    using Gifts = GetGiftRequestsAction::Gifts;

    const std::optional<Gifts> &LastSearch() const;
    // The requests in the state filterState.
    Gifts Listed() const;

    Ref<Dropdown> requests;
    Ref<Label> dropdownLabel;
    Ref<Button> refreshButton;
    std::string filterState;
};

// Sends the team the player's level, or a level that the tester has typed.
class ClubChangeUnlockedLevelAction final : public GetClubAction {
public:
    void SetManualUnlockedLevel();
    void SetUserUnlockedLevel();
    void ClubUserSet(const ClubUserWrapper &user) override;

    static void Describe(TypeDescription<ClubChangeUnlockedLevelAction> type);

protected:
    Request Run() override;

private:
    void ShowLevel();

    int32_t unlockedLevel = 0;
    bool manualUnlockedLevel = false;
};

// A row in the list of GemGetUserEventAction.
class IGemUserEventDebugItem {
public:
    virtual ~IGemUserEventDebugItem() = default;
    virtual void Bind(IGemModel *model) = 0;
    virtual void UpdateUI(IGemModel *model) = 0;
};

// Fetches how the player stands in the live events, and lists all that are yet to end, or have ended within the last
// day.
class GemGetUserEventAction final : public Component {
public:
    void FetchEvents();

    static void Describe(TypeDescription<GemGetUserEventAction> type);

protected:
    void OnStart() override;

private:
    void OnModelsUpdated(Norvex::GemModelsUpdatedEvent &event);
    void UpdateView();
    void RebuildList();
    void UpdateFeatureLabel();

    Ref<Button> fetchButton;
    Ref<Label> featureReadyLabel;
    Ref<Label> fetchButtonLabel;
    Ref<Label> debugLabel;
    Ref<Transform> userEventsContainer;
    Ref<SceneObject> debugItemTemplate;

    bool loading = false;
};

}
