#pragma once

#include "Game/Teams/ClubsServiceWrapper.h"
#include "Game/Teams/HubPanels.h"

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/LayoutGroup.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class ClubItem;
class ClubsBindable;
class SearchClubsAction;
class ToggleCheckBox;

// Finds a team for a player who has none: by its name, or one that the service recommends. The hub runs the search, and
// tells of its failures.
class ClubSearchBindable final : public Norvex::AbstractBindableComponent, public IClubSearchPanel {
public:
    static constexpr size_t MAX_SEARCH_ITEMS = 100;

    void OnSearchButtonPressed();
    void OnRecommendSearchButtonPressed();
    void OnToggleSearchByDeviceLanguage();
    void ClearSearchText();

    // Start and stop listening for the results of searches and recommendations.
    void RegisterActionSearchComplete() override;
    void UnregisterActionSearchComplete() override;
    void SearchShowCb(const std::vector<ClubsSdk::ClubInfo> &clubs);
    void SearchShowFailedCb(const std::exception_ptr &error);

    void Setup(const std::vector<ClubsSdk::ClubInfo> &clubs);
    void Setup(const ClubsSdk::ClubInfo &club);
    void CleanUp();
    void ShowLoadingIcon(bool show, Transform *parent = nullptr);

    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<ClubSearchBindable> type);

protected:
    void OnCreated() override;

private:
    ClubsBindable &Hub() const;
    SearchClubsAction *FindAction(std::string_view searchType) const;
    // Starts the request, or returns false while another one runs.
    bool BeginRequest(SearchClubsAction *action, size_t loadingPlace);
    void StopListeningTo(SearchClubsAction &action);
    void TakeLanguageChoice();
    void ShowHint(bool isReached) const;
    // Called when the connection is back.
    void RetryFailed();
    Routine SearchAgain();

    Ref<SceneObject> itemTemplate;
    Ref<Transform> scrollContainer;
    Ref<TextField> searchField;
    // Shown while there is text.
    Ref<SceneObject> clearButton;
    Ref<Button> searchButton;
    Ref<Button> recommendSearchButton;
    Ref<Transform> loadingIcon;
    // One for recommendations, one for searches by name.
    std::vector<Ref<Transform>> loadingIconParent;
    Ref<ToggleCheckBox> searchByDeviceLanguageCheckmark;
    Ref<SceneObject> nothingFound;
    // Shown behind the list: what teams are good for, or why there are none.
    Ref<SceneObject> joinHint;
    Ref<SceneObject> offlineHint;

    std::vector<Ref<ClubItem>> clubItems;
    Routine makingRows;
    Routine retrying;
};

// The row of a team that was found.
class ClubItem final : public Component {
public:
    void Initialize(const ClubsSdk::ClubInfo &club);
    // Opens the page about the team.
    void OnButtonClicked();
    void LoadIcon(const std::string &key);
    void SetIgnoreLayout(bool ignore);

    static void Describe(TypeDescription<ClubItem> type);

private:
    Ref<Label> nameText;
    Ref<Label> numUsers;
    Ref<Image> icon;
    Ref<Button> viewClubButton;
    std::string InfoShowTrigger = "Info_Show_Preview";

    ClubsSdk::ClubInfo itemData;
};

}
