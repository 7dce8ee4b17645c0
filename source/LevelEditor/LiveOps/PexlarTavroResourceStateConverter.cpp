/*
 * Lists modifications and A/B tests by the state of their release and converts them to a
 * neighbouring state. A refresh fetches the resources by id into tavroResourcesDB, from which
 * stateToResourcesMap is rebuilt; the captions, the list and the buttons are then drawn from that
 * map and the active toggle. The toggles' names serve as the state names throughout, so they must
 * equal the states' texts. A normal conversion sends its changes, stores the returned resources
 * and redraws in the same way, while a pending one only offers to open the console.
 */
#include "LevelEditor/LiveOps/PexlarTavroResourceStateConverter.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Web/ServerRoot.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Workbench/Dialogs.h"
#include "LevelEditor/Workbench/NumbersAndTexts.h"

#include <array>

namespace LevelEditor {

using StateConverter = PexlarTavroResourceStateConverter;
using Conversion = StateConverter::StateConversionAction;
using States = PexlarTavroManager::TavroResourceStates;
using Norvex::DialogSettings;

// --- Possible conversions ---

const Conversion *StateConverter::ActionOf(std::string_view state, size_t slot) {
    using enum Conversion::ConversionType;
    using Slots = std::array<std::optional<Conversion>, 2>;
    // Each state has two slots, one per button, and a slot that is empty or not given means that
    // the button has nothing to do. In QA, slot 0 leads back to SETUP and slot 1 on to
    // QA_APPROVED; PENDING_HOTFIX fills only slot 0, so its slot 1 stays empty. Pending marks the
    // steps that ConvertStateNormal must not do.
    static const std::map<std::string_view, Slots> conversions{
        {States::SETUP, {{std::nullopt, Conversion{Normal, States::QA}}}},
        {States::QA, {{Conversion{Normal, States::SETUP}, Conversion{Normal, States::QA_APPROVED}}}},
        {States::QA_APPROVED, {{Conversion{Normal, States::QA}, Conversion{Normal, States::PENDING_RELEASED}}}},
        {States::PENDING_RELEASED, {{Conversion{Normal, States::QA_APPROVED}, Conversion{Pending, States::RELEASED}}}},
        {States::RELEASED, {{Conversion{Normal, States::PENDING_REMOVE}, Conversion{Normal, States::PENDING_HOTFIX}}}},
        {States::PENDING_REMOVE, {{std::nullopt, Conversion{Pending, States::REMOVED}}}},
        {States::PENDING_HOTFIX, {{Conversion{Pending, States::RELEASED}}}},
        {States::REMOVED, {{std::nullopt, Conversion{Normal, States::PENDING_RERELEASE}}}},
        {States::PENDING_RERELEASE, {{Conversion{Pending, States::RELEASED}}}},
    };
    const auto found = conversions.find(state);
    // Unknown states, the empty state among them, and slots from 2 upwards also end here, so
    // callers need only test for null.
    if (found == conversions.end() || slot >= found->second.size() || !found->second[slot])
        return nullptr;
    // Points into the static table, so the result stays valid after the call and must not be
    // deleted.
    return &*found->second[slot];
}

// The member has an underscore because default is a C++ keyword; the key that is sent has none.
Value StateConverter::TavroRoots::ToValue() const {
    return Dictionary{{"default", default_}, {"leagues", leagues}, {"crm", crm}};
}

// --- The resources ---

void StateConverter::PrepareView() {
    for (Toggle *const toggle : stateToggleGroup->GetComponentsInChildren<Toggle>(true)) {
        // The name becomes the key by which currentState, the captions and the jump after a
        // conversion find the toggle.
        stateToggleDictionary[toggle->Host()->Name()] = toggle;
        toggle->ValueChanged.Add({this, [this](bool isOn) {
                                      // Switching from one state to another changes two toggles.
                                      // Reacting only to the one that goes on avoids drawing the
                                      // list twice.
                                      if (isOn)
                                          OnStateToggleValueChanged();
                                  }});
        interactionElements.emplace_back(toggle);
    }
    // Nothing has been fetched yet, so this empties the list and sets the buttons to match the
    // toggle that is active at the start.
    OnStateToggleValueChanged();
}

// Writes to the log, if the settings' log level allows it. Warnings and errors are also shown to the user, as this tool
// has no console.
void StateConverter::Tell(std::string_view message, LogLevel level) {
    // Without settings nothing is logged, but the notification below still appears.
    if (const auto *const settings = SettingsAs<PexlarCommonSettings>())
        settings->LogMessage(message, {.logLevel = level});
    // Relies on LogLevel's values rising with severity. Messages at Info, such as the one about
    // missing URLs, stay in the log.
    if (level >= LogLevel::Warn)
        editorConfig->ShowNotifyAutohide(message, 5, Norvex::NotifySequence::None,
                                         level == LogLevel::Warn ? Norvex::InfoType::Warning : Norvex::InfoType::Error);
}

void StateConverter::OnRefreshTavroResources() {
    const auto *const settings = SettingsAs<PexlarTavroResourceStateSettings>();
    if (!settings)
        return;
    const std::vector<std::string> ids = PexlarUtils::ExtractTavroResourceIds(settings->currentUrls());
    PexlarTavroManager &manager = SelectEnvironment();
    // Cleared before the search, so that a failed search or an empty list of ids leaves no
    // resources of an earlier refresh on view.
    tavroResourcesDB = {};
    if (ids.empty()) {
        UpdateResourceListView();
        return Tell("No Tavro resource URLs provided.", LogLevel::Info);
    }
    // Comes after the early return above, since only the search's continuation switches the
    // elements on again.
    SetElementsInteractable(false);
    manager
        .GetAllResources(Tavro::ParamsGet::ToSqlQueryFindByColumn(ids, "id"), TavroResourceTypeFlags::Containers,
                         {.useIdAsKey = true})
        ->Then(IfOpen([this](const PexlarError &result) {
            // The result must hold a map and also be free of errors; otherwise the database stays
            // empty and the message is shown.
            if (const auto *const found = result.data.Unbox<ResourceMap>(); found && result.NoError())
                tavroResourcesDB = *found;
            else
                Tell("The resources can't be listed: " + result.ErrorMessage(true));
            // Done after success and failure alike: the view must match the database, and the
            // elements must not stay disabled.
            UpdateResourceListView();
            SetElementsInteractable(true);
        }));
}

void StateConverter::UpdateResourceListView() {
    // Must come first, as the captions and the list both read the map that it builds.
    UpdateStateToResourceMap();
    UpdateStateFilterHighlights();
    OnStateToggleValueChanged();
}

void StateConverter::UpdateStateToResourceMap() {
    // Built anew each time. If old entries were kept, a converted resource would be listed under
    // its former state as well as its new one.
    stateToResourcesMap.clear();
    for (const auto &[id, resource] : tavroResourcesDB) {
        const auto *const container = dynamic_cast<const Tavro::ITavroResourceContainer *>(resource.get());
        // Resources without a state are left out, so the map has no empty key and each of its
        // lists has at least one entry.
        if (container && !container->State.value_or("").empty())
            stateToResourcesMap[*container->State].push_back(resource);
    }
}

void StateConverter::UpdateStateFilterHighlights() {
    for (const auto &[state, toggle] : stateToggleDictionary) {
        const auto resources = stateToResourcesMap.find(state);
        auto *const caption = toggle->GetComponentInChildren<Label>(true);
        const bool hasResources = resources != stateToResourcesMap.end();
        caption->SetBold(hasResources);
        // Written from the toggle's key and not from the present caption, so counts don't pile up.
        // With three resources, the state's name is followed by "(3)"; with none, it stands alone.
        caption->SetText(hasResources ? Format("{0} ({1})", state, resources->second.size()) : state);
    }
}

// --- Resources in one state ---

std::string StateConverter::currentState() const {
    const Toggle *const active = stateToggleGroup->Active();
    return active ? active->Host()->Name() : "";
}

void StateConverter::OnStateToggleValueChanged() {
    UpdateActionButtons();
    const auto items = std::make_shared<Norvex::IconList>();
    items->BeginUpdate();
    // If no toggle is active, currentState is empty, no entry is found and the list becomes empty.
    if (const auto found = stateToResourcesMap.find(currentState()); found != stateToResourcesMap.end()) {
        for (const TavroResourcePtr &resource : found->second) {
            // The map holds only containers, and the refresh asks for A/B tests and modifications,
            // so whatever isn't a test gets the icon for modifications.
            const bool isTest = dynamic_cast<const TavroABTest *>(resource.get()) != nullptr;
            const std::string name = resource->Name.value_or("") + " (" + resource->Id.value_or("") + ")";
            auto item =
                std::make_shared<Norvex::IconListItem>(name, isTest ? abTestIcon.Get() : modIcon.Get(), resource);
            item->iconColor = Norvex::DesktopStyle::Current().colors.dimText;
            items->Add(std::move(item));
        }
    }
    items->EndUpdate();
    tavroResourceListView->SetOriginalItems(items);
    // Applies the view's present search to the new items, so that a redraw keeps the user's
    // filter.
    tavroResourceListView->Filter(tavroResourceListView->Search());
}

void StateConverter::UpdateActionButtons() {
    for (size_t slot = 0; slot < actionButtons.size(); ++slot) {
        // A button's index is its slot. In SETUP, slot 0 is empty, so the first button is hidden
        // and the second offers QA.
        const Conversion *const action = ActionOf(currentState(), slot);
        actionButtons[slot]->Host()->SetActive(action != nullptr);
        if (action)
            actionButtons[slot]->GetComponentInChildren<Label>(true)->SetText("Convert to " +
                                                                              std::string(action->nextState));
    }
}

void StateConverter::OnOpenURL() {
    for (const auto &item : tavroResourceListView->SelectedItems()) {
        const std::string address = Manager().GetResourceURL(item->DataAs<TavroResourcePtr>().get());
        // Resources for which the manager has no address are skipped, and the others are still
        // opened.
        if (!address.empty())
            Device::OpenAddress(address);
    }
}

// --- Converting ---

void StateConverter::DoAction(int32_t slot) {
    const std::string state = currentState();
    const Conversion *const action = slot < 0 ? nullptr : ActionOf(state, size_t(slot));
    // The check for interactability keeps a second conversion from starting while a search or an
    // earlier conversion is under way.
    if (!action || !IsInteractable())
        return;
    Resources resources;
    for (const auto &item : tavroResourceListView->SelectedItems())
        resources.push_back(item->DataAs<TavroResourcePtr>());
    // The selection takes precedence; the whole list is used only if nothing is selected.
    if (resources.empty()) {
        for (const auto &item : *tavroResourceListView->DataSource())
            resources.push_back(item->DataAs<TavroResourcePtr>());
    }
    if (resources.empty())
        return Tell("No resources found for state '" + state + "'.", LogLevel::Warn);
    // A pending conversion doesn't use the collected resources, but the check above means that the
    // dialog appears only if there are some.
    if (action->conversionType == Conversion::ConversionType::Pending)
        ConvertStatePending();
    else
        ConvertStateNormal(resources, std::string(action->nextState));
}

// Sends one request per resource without waiting in between, then handles all the results
// together. Some may fail while others succeed: each failure is reported, and the successes are
// kept.
void StateConverter::ConvertStateNormal(const Resources &resources, const std::string &newState) {
    LockSettings();
    std::vector<ResultFuture> changes;
    for (const TavroResourcePtr &resource : resources)
        changes.push_back(Manager().UpdateResourceState(resource, newState));
    // The futures and the new state are captured by copy, because this method returns before the
    // answers arrive.
    Kelvane::CommonSdk::AllOf(PexlarTavroManager::Executor(), changes)->Then(IfOpen([=, this](const auto &) {
        bool hasChanged = false;
        for (const ResultFuture &change : changes) {
            const PexlarError result = change->Value();
            const TavroResourcePtr changed = result.data.UnboxShared<TavroResource>();
            // An answer without a resource counts as a failure, too, as there would be nothing to
            // store.
            if (!result.NoError() || !changed) {
                Tell(result.ErrorMessage(true));
                continue;
            }
            // Replaces the old entry by the returned resource, whose state decides where the next
            // grouping puts it.
            tavroResourcesDB.Set(changed->Id.value_or(""), changed);
            hasChanged = true;
        }
        if (hasChanged) {
            UpdateResourceListView();
            // Follows the resources to their new state; switching the toggle on redraws the list
            // through its handler. If no toggle has that name, the present state stays selected.
            if (const auto toggle = stateToggleDictionary.find(newState); toggle != stateToggleDictionary.end())
                toggle->second->SetOn(true);
        }
        // Reached even if every change has failed, so that the user can try again.
        SetElementsInteractable(true);
    }));
}

void StateConverter::ConvertStatePending() {
    const std::string open = "Open Tavro Web", cancel(DialogSettings::BUTTON_CANCEL);
    // Holds shared ownership of the manager, which must still exist when the user presses the
    // button, long after this method has returned.
    const auto openConsole = [manager = Manager().shared_from_this()] {
        if (const auto *const environment = manager->EnvironmentInfo())
            Device::OpenAddress(ServerRoot::Fill(environment->baseTavroResourceURL) + "/home/pending_changes");
        return true;
    };
    DialogSettings settings;
    settings.title = "Currently Unsupported";
    settings.message = "Please use Tavro Web to change pending state(s).";
    settings.icon = editorConfig->MainConfig()->uiSettings.warningIcon;
    settings.canvas = PexlarUtils::TopmostCanvas(GetTransform());
    // The buttons' texts are also their keys: the focus and the keyboard mapping below refer to
    // the same two strings. Cancel has no action of its own.
    settings.actions = {{open, {this, openConsole}}, {cancel, {}}};
    settings.focusButton = open;
    settings.keyboardButtonNameMapping = {{KeyCode::Return, open}, {KeyCode::Escape, cancel}};
    PexlarUtils::ShowDialog(settings, editorConfig->MainConfig()->uiSettings.mainDialogTemplate.Get());
}

void StateConverter::Describe(TypeDescription<PexlarTavroResourceStateConverter> type) {
    // The maps of toggles and resources are left out, as PrepareView and the refreshes fill them.
    type.Base<ToolInspector>()
        .Fields<&StateConverter::tavroResourceListView, &StateConverter::actionButtons,
                &StateConverter::stateToggleGroup, &StateConverter::abTestIcon, &StateConverter::modIcon>()
        .Methods<&StateConverter::DoAction, &StateConverter::OnOpenURL>();
}
DESCRIBED_TYPE(StateConverter, "LevelEditor.PexlarTavroResourceStateConverter")

void PexlarTavroResourceStateSettings::Describe(TypeDescription<PexlarTavroResourceStateSettings> type) {
    // Has no fields of its own; the URLs that the refresh reads come from the base.
    type.Base<PexlarCommonURLSettings>();
}
DESCRIBED_TYPE(PexlarTavroResourceStateSettings, "LevelEditor.PexlarTavroResourceStateSettings")

}
