/*
 * Runs the debug canvas over the game. OnCreated makes a foldout for each group and nests the
 * subgroups; opening shows the groups whose conditions hold, announces itself by an event and
 * starts a routine that fills the foldouts with tools. Closing destroys the rows made for this
 * opening, stores which groups are open and sends the closing event, while the tools stay. The
 * widgetGroups map joins these steps: a foldout must be in it before its state can be recovered or
 * saved. OnDebugPlay stands apart, and has itself called again through events and callbacks until
 * no popup is in the way.
 */
#include "Game/Debug/DebugMenu.h"

#include "Game/Debug/CurrentLevelTools.h"
#include "Game/Debug/DebugMenuRoot.h"
#include "Game/Debug/DebugPersistable.h"
#include "Game/Debug/IDebugService.h"
#include "Game/Debug/KeyboardQuickScroller.h"
#include "Game/Debug/ScriptErrorDebugWidget.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/PopupEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Hud/LevelCanvasView.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Player/User.h"
#include "Game/UI/DebugTools/ModalAlert.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Desktop/Foldouts.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;
using Groups = DebugMenuGroupTypes;

// A group without validators is valid, and empty entries in the list are skipped.
bool DebugMenuGroupNode::IsValid() const {
    return std::ranges::all_of(groupValidators,
                               [](const Ref<AssetValidator> &validator) { return !validator || validator->IsValid(); });
}

// --- Groups ---

void DebugMenu::OnCreated() {
    ServiceRef<IDebugService>()->SetMenu(this);
    // Adds a closed group. If the player left it open last time, its listeners first hear that it opens, then that it
    // closes.
    const auto addClosed = [this](GroupId id) {
        GetOrCreateByKey(id);
        RecoverGroupExpanded(id);
        widgetGroups.at(id)->SetOpen(false);
    };
    addClosed(Groups::DEFAULT);
    for (const DebugMenuGroupNode &node : config->groupList)
        addClosed(node.groupId);
    // A second pass, because addClosed would close a subgroup that is also listed as a group of
    // its own. Here such a foldout is moved below its parent, not made twice, and its remembered
    // state is the last one set.
    for (const DebugMenuGroupNode &node : config->groupList) {
        for (const GroupId id : node.subGroups) {
            GetOrCreateByKey(id).GetTransform()->SetParent(widgetGroups.at(node.groupId)->Content()->GetTransform(),
                                                           false);
            RecoverGroupExpanded(id);
        }
    }
    childContainer->SetActive(false);
}

Foldout &DebugMenu::GetOrCreateByKey(GroupId id) {
    // The lookup adds an empty entry for an unknown id, which is then filled. A tool whose group
    // isn't in the configuration thus gets a new foldout directly in the widget container.
    Ref<Foldout> &group = widgetGroups[id];
    if (!group) {
        group = Instantiate(collapsibleWidgetTemplate, widgetContainer.Get());
        const std::string title(Groups::GroupString(id));
        group->Host()->SetName(title);
        group->Handle()->GetComponentInChildren<Label>(true)->SetText(title);
        AddQuickScrollTarget(title, *group->GetTransform());
    }
    return *group;
}

void DebugMenu::RecoverGroupExpanded(GroupId id) {
    // The lookup throws for an id that has no foldout yet, so GetOrCreateByKey must have run for
    // it.
    widgetGroups.at(id)->SetOpen(ServiceRef<IDebugPersistable>()->GetGroupExpanded(Groups::GroupExpandedKey(id)));
}

void DebugMenu::SaveGroupExpanded(GroupId id) {
    ServiceRef<IDebugPersistable>()->SetGroupExpanded(Groups::GroupExpandedKey(id), widgetGroups.at(id)->IsOpen());
}

void DebugMenu::AddQuickScrollTarget(std::string_view description, Transform &target) {
    auto *rect = dynamic_cast<RectTransform *>(&target);
    // The first target with a given description keeps it; a later one with the same text isn't
    // added.
    if (keyboardQuickScroller && rect && !keyboardQuickScroller->HasTarget(description))
        keyboardQuickScroller->AddTarget(description, *rect);
}

// --- Open and closed ---

void DebugMenu::Show(bool requestShow) {
    // Stores the request and compares it with the old state in one step, so asking twice for the
    // same state neither sends the events again nor adds the test rows twice.
    if (std::exchange(showing, requestShow) == requestShow)
        return;
    requestShow ? OnShow() : OnCloseMenu();
}

void DebugMenu::OnShow() {
    if (DebugMenuRoot *menu = DebugMenuRoot::Instance())
        menu->Close();
    // The canvas may still have alpha 0 from being made invisible, so it is made visible at each
    // opening.
    EnableCanvas(true);
    Services::Event()->Dispatch<DebugMenuOpen>();
    // Conditions are checked again at each opening, as they can change during play. Subgroups have
    // none of their own here, and go with the group that contains them.
    for (const DebugMenuGroupNode &node : config->groupList)
        widgetGroups.at(node.groupId)->Host()->SetActive(node.IsValid());
    childContainer->SetActive(true);
    ShowActiveTests();
    // A routine from the last opening may still be under way. The new one goes on from
    // createdWidgets, so the work isn't run by two routines at once, and no tool is made twice.
    StopAllRoutines();
    StartRoutine(LoadWidgetsSerially());
}

// --- Tools ---

// Makes a few tools in each frame, so that the canvas opens at once. A tool that fails is left out.
Routine DebugMenu::LoadWidgetsSerially() {
    constexpr size_t perFrame = 4;
    while (createdWidgets < config->widgets.size()) {
        // Counted before the tool is placed, so a tool that fails isn't tried again at the next
        // opening. Empty entries count as well: ten entries are handled in batches of 4, 4 and 2.
        const std::shared_ptr<AbstractCanvasTool> tool = config->widgets[createdWidgets++];
        if (tool)
            Guarded([&] { Place(*tool); });
        if (createdWidgets % perFrame == 0)
            co_await NextFrame();
    }
}

void DebugMenu::Place(AbstractCanvasTool &tool) {
    Transform &group = *GetOrCreateByKey(tool.groupId).Content()->GetTransform();
    // The tool gets OnCloseMenu as its closing action, so a tool that closes the menu also follows
    // the rule for making the canvas invisible.
    SceneObject &root = tool.GetRootVisualElement(group, Delegate(this, &DebugMenu::OnCloseMenu));
    if (const Label *first = root.GetComponentInChildren<Label>(true))
        AddQuickScrollTarget(first->Text(), *root.GetTransform());
}

void DebugMenu::ShowActiveTests() {
    // Searched without creating, so that no group appears for the tests if the configuration has
    // none.
    const auto group = widgetGroups.find(Groups::ACTIVE_TESTS);
    if (group == widgetGroups.end())
        return;
    for (const std::string &test : ServiceRef<IDebugService>()->ActiveTests()) {
        SceneObject *row = Instantiate(activeTestWidget, group->second->Content()->GetTransform());
        if (auto *widget = row->GetComponent<TestSegmentDebugWidget>())
            widget->SetText(test);
        // Remembered for Close, which destroys the row; the next opening lists the tests afresh.
        temporaryWidgets.emplace_back(row);
    }
}

void DebugMenu::OnCloseMenu() {
    showing = false;
    // In this mode each call flips the canvas: alpha 1 becomes 0, and the next call makes it 1
    // again. DebugMenuClose isn't sent, so hot keys stay off while the canvas is merely invisible.
    if (toggleShouldMakeInvisible)
        EnableCanvas(canvasGroup->Alpha() == 0);
    else
        Close();
}

void DebugMenu::Close() {
    for (const Ref<SceneObject> &widget : std::exchange(temporaryWidgets, {}))
        Destroy(widget);
    ModalAlert::EndAllOver(*this);
    // Stores the state of groups and subgroups alike, for RecoverGroupExpanded to read when the
    // menu is created again.
    for (const DebugMenuGroupNode &node : config->groupList) {
        SaveGroupExpanded(node.groupId);
        for (const GroupId id : node.subGroups)
            SaveGroupExpanded(id);
    }
    childContainer->SetActive(false);
    Services::Event()->Dispatch<DebugMenuClose>();
}

// Called when the debug tools are disabled, or the game ends.
void DebugMenu::OnDisabled() {
    toggleShouldMakeInvisible = false;
    // If the object itself is ending, only the flag is cleared, and the cleanup and the closing
    // event are left out.
    if (std::exchange(showing, false) && !Host()->IsEnding())
        Close();
}

void DebugMenu::RequestToggleMakeInvisible(bool value) {
    toggleShouldMakeInvisible = value;
    // An active container with alpha 0 means open but invisible. Without this, the canvas would
    // stay open with nobody able to see it. A visible canvas is left open.
    if (!value && childContainer->IsActiveSelf() && canvasGroup->Alpha() == 0) {
        showing = false;
        Close();
    }
}

void DebugMenu::EnableCanvas(bool isVisible) const {
    // Alpha alone changes only the look; the other two settings decide whether the canvas takes
    // clicks or lets them through to the game.
    canvasGroup->SetAlpha(isVisible ? 1 : 0);
    canvasGroup->SetInteractable(isVisible);
    canvasGroup->SetBlocksRaycasts(isVisible);
}

void DebugMenu::OnQuickWin() {
    if (LevelCanvasView *level = ShownLevel())
        level->QuickWin();
}

void DebugMenu::DisableDebugger() {
    // The script error tool is told to switch off only if it has been made, which its root shows.
    // Tools not yet reached by the loading routine have none.
    for (const std::shared_ptr<AbstractCanvasTool> &tool : config->widgets)
        if (tool && tool->Root() && dynamic_cast<const ScriptErrorDebugWidget *>(tool.get()))
            ScriptErrorDebugWidget::OnToggleChanged(false);
    ServiceRef<IDebugService>()->SetEnabled(false);
}

// --- Quick play ---

static void SelectSuggestedPet() {
    const ServiceRef<IPetAvatarManager> pets;
    auto *selection = pets ? pets->GetModule<SelectionModule>() : nullptr;
    const ServiceRef<ILevelDataPayload> level;
    const auto *suggestions = level ? dynamic_cast<const IAvatarLevelSuggestionData *>(level.Get()) : nullptr;
    // Without a pet selection, or with level data that offers no suggestions, the player's present
    // choice stays.
    if (!selection || !suggestions)
        return;
    std::vector<Ref<DataAsset>> suggested;
    suggestions->GetSuggestedAvatars(level->CurrentLevel(), suggested);
    if (auto *first = suggested.empty() ? nullptr : dynamic_cast<AvatarDefinition *>(suggested.front().Get()))
        selection->SelectAvatar(first);
}

void DebugMenu::OnDebugPlay() {
    if (!ServiceRef<User>())
        return;
    AbstractPopup *popup = Services::Popup()->CurrentPopup();
    if (!popup) {
        Services::Event()->Dispatch<PlayLevel>();
    } else if (Contains(Type::OfObject(*popup).Name(), "PreLevelPopup")) {
        // The pet must be selected before the popup is confirmed, since confirming moves the game
        // on from the choice.
        SelectSuggestedPet();
        popup->Affirmative();
    } else if (ShownLevel()) {
        // If the level is over, the next one starts once the player is on the map. Closing the popup lets the game go
        // on to the map.
        if (ServiceRef<MatchGame::ILevelManager>()->LevelStatus() != MatchGame::LevelState::PLAYING)
            Services::Event()->OnNextDispatch<WaitForInput>(Delegate(this, &DebugMenu::OnDebugPlay));
        // The callback above is added before the popup closes, so that it can't miss the event
        // this leads to. While the level is still being played, the popup just closes and play
        // goes on.
        popup->Close();
    } else {
        Services::Event()->Dispatch<TerminateCurrentPopupSequence>();
        // Sets the trigger that leads the game's flow to the map, where it waits for input. If the flow is already
        // there, the trigger would stay set, and end whatever comes next.
        const ServiceRef<IGameController> flow;
        if (!flow->IsInState("Wait for Input"))
            flow->StateAnimator().SetTrigger("WaitForInput");
        // The next call starts from the top once the popups are cleared. If none is open then, it
        // takes the first branch and dispatches PlayLevel.
        Services::Popup()->ClearPopups(Delegate(this, &DebugMenu::OnDebugPlay));
    }
}

void DebugMenuGroupNode::Describe(TypeDescription<DebugMenuGroupNode> type) {
    type.Fields<&DebugMenuGroupNode::groupId, &DebugMenuGroupNode::groupValidators, &DebugMenuGroupNode::subGroups>();
}
void DebugMenuConfig::Describe(TypeDescription<DebugMenuConfig> type) {
    type.Base<DataAsset>().Fields<&DebugMenuConfig::groupList, &DebugMenuConfig::widgets>();
}
void DebugMenu::Describe(TypeDescription<DebugMenu> type) {
    using Self = DebugMenu;
    type.Base<Component>()
        .Fields<&Self::config, &Self::activeTestWidget, &Self::widgetContainer, &Self::childContainer,
                &Self::collapsibleWidgetTemplate, &Self::keyboardQuickScroller, &Self::canvasGroup>()
        .Methods<&Self::OnToggleMenu, &Self::OnCloseMenu, &Self::OnDebugPlay, &Self::OnQuickWin,
                 &Self::DisableDebugger>();
}
void TestSegmentDebugWidget::Describe(TypeDescription<TestSegmentDebugWidget> type) {
    type.Base<Component>().Fields<&TestSegmentDebugWidget::testText>();
}
void TestSegmentDebugWidget::SetText(std::string_view name) { testText->SetText(name); }
DESCRIBED_TYPE(DebugMenuConfig, "Tarrowby.DebugMenuConfig")
DESCRIBED_TYPE(DebugMenu, "Tarrowby.DebugMenu")
DESCRIBED_TYPE(TestSegmentDebugWidget, "Tarrowby.TestSegmentDebugWidget")

}
