/*
 * Builds the widget's controls and runs its service calls as chains of callbacks, which normally
 * end in a refresh of the display. A refresh lists the device groups, then reads the game's
 * fingerprint, requests the resources and sets the state from the group that holds this device. A
 * change of group first removes the device, then joins the new group, and waits for a new
 * fingerprint only if one is to be expected. Activating parses the settings, turns ids into names
 * and sends one marking. Both lock the controls through SetUIState until ShowDeviceGroups sets an
 * idle state again. TakeResources fills the shared resource maps and their Tag flags, which the
 * lists, the row colours and the copied table read.
 */
#include "LevelEditor/LiveOps/TavroDebugWidget.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "Engine/UI/Desktop/ComboBox.h"
#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Engine/UI/Desktop/ListViewIcons.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "Hostside/Canvas/LayoutGroup.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Web/ServerRoot.h"
#include "LevelEditor/Configuration/ConfigInGame.h"
#include "LevelEditor/Files/ProjectPaths.h"
#include "LevelEditor/Workbench/NumbersAndTexts.h"
#include "LevelEditor/Workbench/RunningGame.h"

namespace LevelEditor {

using ErrorType = PexlarError::ErrorType;
using Norvex::ComboBox;
using Norvex::DesktopStyle;
using Norvex::IconListItem;
using Norvex::ListViewIcons;
using WidgetSettings = TavroDebugWidget::TavroDebugWidgetSettings;
using Tarrowby::DebugForm;

// Stands for having no group, both in the dropdown and in currentDeviceGroupName.
// OnDeviceGroupNameChanged turns it into an empty name before it calls the service. With six
// characters it passes the minimum length that is checked there.
static constexpr std::string_view noDeviceGroup = "<None>";

static const std::shared_ptr<PexlarTavroManager> &ProductionManager() {
    return PexlarTavroManager::For(PexlarTavroManager::EnvironmentType::Production);
}

// Prefers the text that the service has put into the data, and falls back to the error message if
// the data is of another kind. TellOfMarkings uses it for successful results too.
static std::string DataText(const PexlarError &result) {
    return result.data.IsText() ? std::string(result.data.AsText()) : result.ErrorMessage();
}

// --- Controls ---

// Adds a control that the form has no function for.
static SceneObject &AddWidget(const DebugForm &page, std::string_view model, std::string_view name) {
    // The model must be one that the content loader can find, as the new object is dereferenced at
    // once.
    SceneObject &widget = *Instantiate(ContentLoader::Current().Load<SceneObject>(model), page.Root()->GetTransform());
    widget.SetName(std::string(name));
    return widget;
}

void TavroDebugWidget::OnStart() {
    const DebugForm page = DebugForm::On(*Host());
    AddDeviceRows(page.AddChildBox("Device group"));
    AddMarkingRows(page.AddChildBox("Try modifications and A/B tests"));
    AddConsoleRows(page.AddChildBox("Console"));
    AddResourceRows(page.AddChildBox("Live configuration"));
    // Has to come last: it calls SetUIState at once, which dereferences the activate button and
    // refreshes rows that the calls above have made.
    LoadPexlarAssets();
}

void TavroDebugWidget::AddDeviceRows(const DebugForm &page) {
    tavroInfoTextField = page.Text("", {.name = "tavroInfoTextField"});
    const DebugForm group = page.Row();
    // Passed as a function, so that the colour follows the state: the input has the error colour
    // while the device is in no group.
    const auto color = [this] {
        const DesktopStyle::Colors &colors = DesktopStyle::Current().colors;
        return state == State::IdleInvalidDeviceGroup ? colors.error : colors.text;
    };
    // The text input and the dropdown share this handler, so a typed name and a chosen one take
    // the same path.
    const auto type = [this](const std::string &name) { OnDeviceGroupNameChanged(name); };
    deviceGroupInput =
        group.Field("", [this] { return typedDeviceGroupName; }, type, {.name = "deviceGroupInput", .color = color});
    // Puts the entry for no group first, so that the device can leave its group even if the
    // service has listed none. A group without a name appears as an empty entry.
    const auto names = [this] {
        std::vector<std::string> all{std::string(noDeviceGroup)};
        for (const auto &each : tavroAPIDeviceGroups)
            all.push_back(each->Name.value_or(""));
        return all;
    };
    // Shows the current name, while the input shows the typed one. During a change the dropdown
    // therefore still has the old group, and the input already has the new one.
    tavroDeviceGroupDropdown =
        group.Choice("", names, [this] { return currentDeviceGroupName; }, type, {.name = "tavroDeviceGroupDropdown"});
    progressSpinner = page.Text("One moment…", {.color = DesktopStyle::Current().colors.dimText});
    const DebugForm buttons = page.Row();
    refreshTavroInfoButton = buttons.Button("Refresh", [this] { RefreshTavroInfo(); });
    // The console box has a button with the same caption, so each of the two gets a name of its
    // own.
    buttons.Button("Copy", [this] { OnCopyTavroInfo(); }, {.name = "Copy info"});
    buttons.Button("Help", [this] { OnShowHelp(); });
    openDeviceGroupURLButton = buttons.Button("Open page", [this] { OnOpenDeviceGroupURL(); });
}

void TavroDebugWidget::AddMarkingRows(const DebugForm &page) {
    // The rows ask for the settings object through a function instead of holding a copy, so they
    // edit the same instance that OnActivateModsTests reads.
    const auto settings = page.Of<WidgetSettings>([] { return &WidgetSettings::Instance(); });
    // Makes a setter from a pointer to a member. As the value's type is left open, one helper
    // serves both the texts and the switches. The setter only changes the object in memory;
    // OnActivateModsTests saves it.
    const auto set = [](auto member) {
        return [member](WidgetSettings &all, const auto &value) { all.*member = value; };
    };
    settings.Field("", &WidgetSettings::modsAndTestsProd, set(&WidgetSettings::modsAndTestsProd),
                   {.name = "activateModsAndTestsInputField",
                    .height = 72,
                    .hint = "A name or a link in each line.\nFor an A/B test: NAME:VARIANT"});
    settings.Field("Always with them", &WidgetSettings::defaultModsAndTestsProd,
                   set(&WidgetSettings::defaultModsAndTestsProd),
                   {.name = "defaultModsAndTestsInputField", .height = 44});
    settings.Switch("Only as far as their cohorts allow it", &WidgetSettings::useCohorts,
                    set(&WidgetSettings::useCohorts));
    settings.Switch("Block all other modifications", &WidgetSettings::blockMods, set(&WidgetSettings::blockMods));
    settings.Switch("Block all other A/B tests", &WidgetSettings::blockABTests, set(&WidgetSettings::blockABTests));
    SceneObject &activate = AddWidget(page, "ui/desktop/controls/AccentButton", "activateModsTestsButton");
    activate.GetComponentInChildren<Label>()->SetText("Activate for the group");
    activateModsTestsButton = activate.GetComponent<Button>();
    activateModsTestsButton->Clicked.Add({this, &TavroDebugWidget::OnActivateModsTests});
}

void TavroDebugWidget::AddConsoleRows(const DebugForm &page) {
    // Gets no setter, so consoleText changes only through LogToConsole and OnClearConsole, which
    // refresh this row afterwards.
    consoleTextField = page.Field("", [this] { return consoleText; }, {.name = "consoleTextField", .height = 120});
    const DebugForm buttons = page.Row();
    buttons.Button("Copy", [this] { OnCopyConsole(); }, {.name = "Copy console"});
    buttons.Button("Clear", [this] { OnClearConsole(); });
}

// Adds a list of names, which can have different colours.
static Ref<ListViewIcons> AddNameList(const DebugForm &page, std::string_view name, std::string_view textWhenEmpty) {
    // The model needs a layout element and a list on its root, and a child called "Empty" with a
    // label. None of these is checked for before it is used.
    SceneObject &list = AddWidget(page, "ui/desktop/lists/Icons", name);
    list.GetComponent<LayoutElement>()->SetLength(RectTransform::Axis::Vertical, {80, 80, 0});
    list.GetTransform()->Find("Empty")->GetComponent<Label>()->SetText(textWhenEmpty);
    return list.GetComponent<ListViewIcons>();
}

void TavroDebugWidget::AddResourceRows(const DebugForm &page) {
    // Choosing a mode sends no request. It only picks another of the maps that TakeResources has
    // already filled.
    page.Choice(
        "", [this] { return displayMode; }, [this](ResourceDisplayMode mode) { OnChangedResourceDisplayMode(mode); },
        {.name = "resourceDisplayModeDropdown"});
    // Stays empty until the first answers arrive or a mode is chosen, as
    // OnChangedResourceDisplayMode writes the header.
    resourcesHeaderText = page.Title("");
    activeModsList = AddNameList(page, "activeModsScrollRect", "No active modifications");
    activeTestsList = AddNameList(page, "activeTestsScrollRect", "No active A/B tests");
    page.Text("Red ones haven't reached this device.", {.color = DesktopStyle::Current().colors.dimText});
    page.Button("Copy as a table", [this] { OnCopyActiveModsAndTests(); });
}

// Idle allows everything. IdleInvalidDeviceGroup still allows a refresh and the choice of a group,
// but neither activating nor opening the group's page, which need a group. The three states for
// changes lock these controls and show the spinner. TavroNotInitialized locks them too, but
// without the spinner, since nothing is under way.
void TavroDebugWidget::SetUIState(State newState) {
    // Must be set before the rows are refreshed below, because the input's colour function reads
    // it.
    state = newState;
    // Closes an open list, which could still be used during the change.
    if (const SceneObject *const choice = tavroDeviceGroupDropdown.Object())
        choice->GetComponent<ComboBox>()->Close();
    const bool isInGroup = state == State::Idle;
    const bool isIdle = isInGroup || state == State::IdleInvalidDeviceGroup;
    refreshTavroInfoButton.SetUsable(isIdle);
    activateModsTestsButton->SetInteractable(isInGroup);
    openDeviceGroupURLButton.SetShown(isIdle);
    openDeviceGroupURLButton.SetUsable(isInGroup);
    // The refresh takes the names from the members, so a caller that changes
    // currentDeviceGroupName or typedDeviceGroupName has to do so before it calls SetUIState.
    for (const Tarrowby::DebugRow &row : {deviceGroupInput, tavroDeviceGroupDropdown}) {
        row.Refresh();
        row.SetUsable(isIdle);
    }
    progressSpinner.SetShown(!isIdle && state != State::TavroNotInitialized);
}

// Starts in the state without a group, which leaves the refresh button usable. If the service
// doesn't get ready, the widget stays like this, and the tester can try again by hand.
void TavroDebugWidget::LoadPexlarAssets() {
    SetUIState(State::IdleInvalidDeviceGroup);
    if (!ConfigInGame())
        return;
    const auto refresh = [this](bool isReady) {
        if (isReady)
            _RefreshTavroInfo();
    };
    PexlarTavroManager::InitializeService({PexlarTavroManager::EnvironmentType::Production}, IfThere(refresh));
}

// --- The device and its group ---

void TavroDebugWidget::RefreshTavroInfo() {
    // Makes the game's client ask for its configuration, which _RefreshTavroInfo alone doesn't do.
    // Before the client exists, only the display is refreshed.
    if (const std::shared_ptr<gs::Client> client = gs::GS::GetAPI())
        client->Update();
    _RefreshTavroInfo();
}

// The fingerprint of the game's configuration. Older services send it only as the end of a label, after a colon.
static std::optional<std::string> FingerprintOfGame() {
    const std::shared_ptr<gs::Client> client = gs::GS::GetAPI();
    // Without a client this is empty as well, and the search goes on in the labels.
    if (const std::optional<std::string> known = client ? client->ConfigFingerprint() : std::nullopt)
        return known;
    // Only the first label counts, and in it the first colon: "config:ab12" gives "ab12", and
    // "config:" gives an empty text, not a missing one. If there are labels, the list must have at
    // least one entry. Without labels or a colon the result is empty.
    const auto labels = PexlarUtils::GetTavroInfo().second;
    const size_t colon = labels ? labels->front().find(':') : std::string::npos;
    return colon == std::string::npos ? std::nullopt : std::optional(labels->front().substr(colon + 1));
}

void TavroDebugWidget::_RefreshTavroInfo() {
    // Without an identifier the device can't be found in any group, so no request is sent, and the
    // controls are set to the state without a group.
    if (!PexlarTavroManager::GetDeviceIdentifier().IsValid()) {
        LogToConsole("No Tavro device identifier found");
        return SetUIState(State::IdleInvalidDeviceGroup);
    }
    // Until TakeResources sets it again, RowText adds no variants. Otherwise rows could show those
    // of an earlier fingerprint if the new request fails.
    currentFingerprint = nullptr;
    // The fingerprint is read only when the groups have arrived, and the same value goes to the
    // info text and to the request. ShowDeviceGroups unlocks the controls without waiting for the
    // resources, so the lists can fill later.
    ProductionManager()->GetAPIDeviceGroups()->Then(IfThere([this](const PexlarError &listed) {
        const std::optional<std::string> fingerprint = FingerprintOfGame();
        ShowTavroInfo(fingerprint);
        RequestResources(fingerprint);
        ShowDeviceGroups(listed);
    }));
}

void TavroDebugWidget::ShowTavroInfo(const std::optional<std::string> &fingerprint) {
    tavroInfoTextField.Show(
        Format("Tavro Env: {0} | Asset Load Mode: {1}\nFingerprint: {2}\n{3}", PexlarUtils::GetTavroInfo().first,
               PexlarUtils::IsManifestMode ? "Manifest" : "Database", fingerprint.value_or("No Active Fingerprint"),
               PexlarTavroManager::GetDeviceIdentifier().ToString()));
}

void TavroDebugWidget::ShowDeviceGroups(const PexlarError &listed) {
    // Null if the data holds something else, such as an error text. The old list is then replaced
    // by an empty one, so no outdated group stays in the dropdown.
    const auto *const groups = listed.data.Unbox<DeviceGroups>();
    tavroAPIDeviceGroups = groups ? *groups : DeviceGroups();
    const std::shared_ptr<TavroDeviceGroup> own = FindOwnDeviceGroup(tavroAPIDeviceGroups);
    // Sets both names to what the service has reported. A typed name that led to no membership
    // disappears from the input here.
    currentDeviceGroupName = typedDeviceGroupName = own ? own->Name.value_or("") : std::string(noDeviceGroup);
    const bool isInitialized = listed.errorType != ErrorType::Uninitialized;
    // A service that isn't initialized takes precedence over the group. Idle is set nowhere else,
    // so whenever activating is possible, the typed name and the current name have just been made
    // equal.
    SetUIState(!isInitialized ? State::TavroNotInitialized : own ? State::Idle : State::IdleInvalidDeviceGroup);
    // Chooses at most one message. A successful answer without a list is treated like
    // NoResourcesFound, so that the tester is told to create a group instead of seeing an error.
    if (!isInitialized)
        LogToConsole("Tavro Not Initialized; Seek dev for assistance");
    else if (listed.errorType == ErrorType::NoResourcesFound || (listed.NoError() && !groups))
        LogToConsole("No Device Groups found; Create a new one by entering name (i.e. my-phone)");
    else if (!listed.NoError())
        LogToConsole(DataText(listed) + "; Try refreshing Tavro info");
}

void TavroDebugWidget::OnDeviceGroupNameChanged(const std::string &input) {
    const std::string name(Trim(input));
    // Without this, choosing the current group again would take the device out of it and put it
    // back.
    if (name == currentDeviceGroupName)
        return;
    // Counts UTF-16 units, not bytes: "my-pc" has five and passes, "abcd" is refused, and a
    // character outside the basic plane counts as two.
    if (Utf16Length(name) < 5) {
        LogToConsole("Invalid name: " + name + "; must be at least 5 characters");
        // Puts the name of the real group back into the input, since typedDeviceGroupName hasn't
        // been changed yet.
        return _RefreshTavroInfo();
    }
    // An empty name means that there is nothing to leave or to join. From "<None>" to "my-phone",
    // left is "" and joined is "my-phone"; the other way round, left is "my-phone" and joined is
    // "". Both service calls are made in either case.
    const std::string left = currentDeviceGroupName == noDeviceGroup ? "" : currentDeviceGroupName;
    const std::string joined = name == noDeviceGroup ? "" : name;
    LogToConsole(Format("{0}  {1}", left.empty() ? "" : "Removing: " + left,
                        joined.empty() ? "" : "Creating/Updating: " + joined),
                 true);
    // Keeps the new name in the input during the change. It must be set before SetUIState, which
    // refreshes that row.
    typedDeviceGroupName = name;
    SetUIState(State::RemovingDeviceGroup);
    // Captures copies of the names, as the callback runs after this method has returned.
    // InvalidFilename isn't logged as a failure. Joining goes on even if the removal has failed,
    // and only hasLeft remembers how it went.
    const auto join = [this, left, joined](const PexlarError &result) {
        if (result.NoError())
            LogToConsole("Device Identifier removed from Device group: " + left);
        else if (result.errorType != ErrorType::InvalidFilename)
            LogToConsole("Device group removal failed: " + DataText(result));
        JoinDeviceGroup(left, joined, result.NoError());
    };
    ProductionManager()->RemoveIdentifierFromDeviceGroup(left)->Then(IfThere(join));
}

bool TavroDebugWidget::IsMarked(const std::string &groupName) const {
    // Looks at the groups as they were last listed, so it must be asked before a refresh replaces
    // them. A group without a name matches nothing, not even an empty groupName, since an empty
    // optional differs from every string.
    return std::ranges::any_of(tavroAPIDeviceGroups, [&](const std::shared_ptr<TavroDeviceGroup> &group) {
        return group->Name == groupName && group->NumMarked() > 0;
    });
}

void TavroDebugWidget::JoinDeviceGroup(const std::string &left, const std::string &joined, bool hasLeft) {
    SetUIState(State::CreatingDeviceGroup);
    // If neither group allows or blocks any entries, the game's configuration doesn't change.
    const bool isChange = IsMarked(left) || IsMarked(joined);
    // isChange was worked out before the request, from the old list. The callback takes it along,
    // because the list may have been replaced by the time the answer comes.
    const auto finish = [this, joined, hasLeft, isChange](const PexlarError &result) {
        if (result.NoError())
            LogToConsole("Device group created/updated: " + joined);
        else if (result.errorType != ErrorType::InvalidFilename)
            LogToConsole("Device group creation failed: " + DataText(result));
        // Lets the same modifications and A/B tests be sent again, now to the new group.
        ProductionManager()->deviceGroupUpdateArtifacts().ClearPrevMarkingsHash();
        // Waits for a new fingerprint only if at least one of the two steps has worked. Leaving a
        // marked group for "<None>" has hasLeft set, so it counts even if the second call fails.
        // If both steps have failed, the membership is as before, and a plain refresh is enough.
        if (isChange && (hasLeft || result.NoError()))
            TriggerConfigFingerprintUpdate();
        else
            _RefreshTavroInfo();
    };
    ProductionManager()->CreateDeviceGroup(joined)->Then(IfThere(finish));
}

void TavroDebugWidget::TriggerConfigFingerprintUpdate() {
    const std::shared_ptr<gs::Client> client = gs::GS::GetAPI();
    // Without a client there is no fingerprint to wait for, but the refresh is still needed to
    // unlock the controls.
    if (!client)
        return _RefreshTavroInfo();
    ProductionManager()
        ->TriggerConfigFingerprintUpdate(client, ProgressToConsole(), nullptr)
        ->Then(IfThere([this](bool) { RefreshTavroInfo(); }));
}

void TavroDebugWidget::OnOpenDeviceGroupURL() {
    if (!OpenOwnDeviceGroup(*ProductionManager(), tavroAPIDeviceGroups))
        LogToConsole("Can't open device group: " + currentDeviceGroupName);
}

// --- Activating modifications and tests ---

using ByMod = PexlarDeviceGroupMarking::TavroItemInfo::TavroItemInfoComparer;
using ByTest = PexlarDeviceGroupMarking::ABTestInfo::ABTestInfoComparerA;

std::pair<TavroDebugWidget::Mods, TavroDebugWidget::ABTests>
TavroDebugWidget::ParseModsAndABTests(std::string_view allResourcesRaw, bool doCohortCheck) {
    Mods mods;
    ABTests tests;
    // Sorts the entries into two lists, as modifications and A/B tests have separate places in the
    // marking. The cohort choice is stored in each item, not in the marking as a whole.
    for (const std::string &entry : PexlarUtils::ExtractTavroResourceIds(allResourcesRaw, true)) {
        const auto variant = PexlarDeviceGroupMarking::ABTestInfo::GetTestVariant(entry);
        if (variant.testName) {
            // For "NAME:VARIANT" this adds a test "NAME" with the variant "VARIANT". The variant
            // is read without a check, so GetTestVariant has to return both parts or no test name.
            tests.emplace_back(*variant.testName).variantName = *variant.variantName;
            tests.back().doCohortCheck = doCohortCheck;
        } else {
            mods.emplace_back(Trim(entry)).doCohortCheck = doCohortCheck;
        }
    }
    // Merging into an empty list applies the same comparison within one text that
    // OnActivateModsTests applies between the two.
    return {MergeItems<ByMod>(Mods(), mods), MergeItems<ByTest>(ABTests(), tests)};
}

void TavroDebugWidget::OnActivateModsTests() {
    WidgetSettings &settings = WidgetSettings::Instance();
    // Saved before any request, so that the entries are kept even if the update fails.
    settings.SaveSettings();
    // Locks the controls until the refresh at the end of UpdateMarkings, so the group can't be
    // changed between the lookup and the update.
    SetUIState(State::UpdatingDeviceGroup);
    PexlarDeviceGroupMarking marking;
    marking.enabled = true;
    marking.modsBlockAll = settings.blockMods;
    marking.abTestsBlockAll = settings.blockABTests;
    const auto [mods, tests] = ParseModsAndABTests(settings.modsAndTestsProd, settings.useCohorts);
    const auto [otherMods, otherTests] = ParseModsAndABTests(settings.defaultModsAndTestsProd, settings.useCohorts);
    // The tester's entries come first and the default ones second. Both were parsed with the same
    // cohort setting.
    marking.activateMods = MergeItems<ByMod>(mods, otherMods);
    marking.activateAbTests = MergeItems<ByTest>(tests, otherTests);

    // Collects every entry, whether it is a name or an id, because the two can't be told apart
    // here. One request then looks for modifications and tests together.
    std::vector<std::string> ids;
    for (const auto &mod : marking.activateMods)
        ids.push_back(mod.itemId);
    for (const auto &test : marking.activateAbTests)
        ids.push_back(test.itemId);
    // The answer is keyed by id, which UpdateMarkings needs for its lookup. The marking is copied
    // into the callback, as the local one is gone by then.
    ProductionManager()
        ->FindAllResources(ids, TavroResourceTypeFlags::Containers, {.columnName = "id", .useIdAsKey = true})
        ->Then(IfThere([this, marking](const PexlarError &marked) { UpdateMarkings(marking, marked); }));
}

// Activates the marking's modifications and A/B tests in the chosen device group. If the tester has entered ids, their
// names are looked up in `marked`.
void TavroDebugWidget::UpdateMarkings(PexlarDeviceGroupMarking marking, const PexlarError &marked) {
    // Null if the lookup has failed or returned no map. The entries are then sent as they were
    // entered.
    const ResourceMap *const byId = marked.data.Unbox<ResourceMap>();
    // Replaces an id by the resource's name. An entry that isn't found keeps its text, which is
    // the normal case for names, and so does one whose resource has no name.
    const auto takeName = [byId](PexlarDeviceGroupMarking::TavroItemInfo &item) {
        if (const TavroResourcePtr resource = byId ? byId->Find(item.itemId) : nullptr)
            item.itemId = resource->Name.value_or(item.itemId);
    };
    std::ranges::for_each(marking.activateMods, takeName);
    std::ranges::for_each(marking.activateAbTests, takeName);
    // Merged once more, since two different entries can have become the same: a tester may have
    // entered "Spring Sale" and also the id of that modification.
    marking.activateMods = MergeItems<ByMod>(Mods(), marking.activateMods);
    marking.activateAbTests = MergeItems<ByTest>(ABTests(), marking.activateAbTests);
    // The typed name equals that of the current group here, because the button can only be used in
    // Idle. The refresh follows after failures too, which unlocks the controls.
    ProductionManager()
        ->UpdateDeviceGroupMarkings(marking, typedDeviceGroupName, false, ProgressToConsole())
        ->Then(IfThere([this](const PexlarError &result) {
            TellOfMarkings(result);
            _RefreshTavroInfo();
        }));
}

void TavroDebugWidget::TellOfMarkings(const PexlarError &result) {
    if (!result.NoError())
        return LogToConsole("Update Failed: " + DataText(result));
    LogToConsole(DataText(result));
    // A successful update may still leave entries out of the fingerprint. The manager records
    // these, and they are logged separately.
    const PexlarTavroManager::DeviceGroupUpdateArtifacts &done = ProductionManager()->deviceGroupUpdateArtifacts();
    if (!done.modsNotInFingerprint.empty() || !done.abTestsNotInFingerprint.empty())
        LogToConsole(Format("\tMods/ABTests not activated: [{0}], [{1}]", Join(",", done.modsNotInFingerprint),
                            Join(",", done.abTestsNotInFingerprint)));
}

// --- List of resources ---

void TavroDebugWidget::RequestResources(const std::optional<std::string> &fingerprint) {
    using Tavro::ParamsGet;
    const std::vector<std::string> released{std::string(PexlarTavroManager::TavroResourceStates::RELEASED)};
    std::vector<ResultFuture> requests{ProductionManager()->GetAllResources(
        ParamsGet::ToSqlQueryFindByState(released), TavroResourceTypeFlags::Containers, {.useIdAsKey = true})};
    // Without a fingerprint no active resources are requested, and the old ones are dropped, as
    // they would otherwise be compared with the new released ones.
    if (fingerprint)
        requests.push_back(
            ProductionManager()->GetFingerprint(*fingerprint, PexlarTavroManager::GetFingerprintMode::IncludeAll));
    else
        tavroFingerprintResources.reset();
    using Answers = Kelvane::CommonSdk::FutureCollectorValue<PexlarError>;
    // Waits for all requests, so that TakeResources compares the released and the active resources
    // once, with both at hand.
    Kelvane::CommonSdk::AllOf(PexlarTavroManager::Executor(), requests)->Then(IfThere([this](const Answers &answers) {
        TakeResources(answers.completed);
    }));
}

// Takes the resources from the answers. A request that has failed changes nothing.
void TavroDebugWidget::TakeResources(const std::vector<PexlarError> &answers) {
    // Tells the answers apart by the type of their data, not by their position, so it doesn't
    // matter that the second request may be left out.
    for (const PexlarError &answer : answers) {
        if (!answer.NoError())
            continue;
        if (const ResourceMap *const released = answer.data.Unbox<ResourceMap>())
            tavroAllReleasedResources = *released;
        const FingerprintContent *const active = answer.data.Unbox<FingerprintContent>();
        if (!active || !active->fingerprint)
            continue;
        currentFingerprint = active->fingerprint;
        tavroFingerprintResources = active->resources;
        // Marks the active resources first. Those that aren't among the released ones get their
        // flag only here, since the loop below goes through the released map.
        for (const auto &[id, resource] : active->resources)
            resource->Tag = true;
    }
    // The derived maps are rebuilt from whatever is held now, which can include a map from an
    // earlier refresh if its request has failed this time.
    tavroReleasedInactiveResources.reset();
    tavroCombinedViewResources = ResourceMap();
    // Needs both maps. With released a, b, c and active b, d, the flag becomes false for a and c
    // and true for b, while d keeps the one set above. The inactive map gets a and c, and the
    // combined one gets b and d, then a and c.
    if (tavroAllReleasedResources && tavroFingerprintResources) {
        tavroReleasedInactiveResources = ResourceMap();
        for (const auto &[id, resource] : *tavroAllReleasedResources) {
            const bool isActive = tavroFingerprintResources->Find(id) != nullptr;
            resource->Tag = isActive;
            if (!isActive)
                tavroReleasedInactiveResources->Set(id, resource);
        }
        tavroCombinedViewResources->Set(*tavroFingerprintResources);
        tavroCombinedViewResources->Set(*tavroReleasedInactiveResources);
    }
    // Chooses the same mode again, which redraws the header and the lists from the new maps.
    OnChangedResourceDisplayMode(displayMode);
}

// Returns a reference to the member, so what it refers to changes with the next TakeResources. The
// combined map, which the default case returns, always has a value, though it can be without
// entries.
const std::optional<ResourceMap> &TavroDebugWidget::GetResourcesForCurrentDisplayMode() const {
    switch (displayMode) {
    case ResourceDisplayMode::ActiveFingerprintOnly:
        return tavroFingerprintResources;
    case ResourceDisplayMode::AllReleased:
        return tavroAllReleasedResources;
    case ResourceDisplayMode::ReleasedInactive:
        return tavroReleasedInactiveResources;
    default:
        return tavroCombinedViewResources;
    }
}

void TavroDebugWidget::OnChangedResourceDisplayMode(ResourceDisplayMode mode) {
    // Indexed by the number of the mode, so the order must match ResourceDisplayMode, and a new
    // mode needs a header at its place.
    static constexpr std::string_view headers[] = {"Combined Fingerprint Mods | AB Tests",
                                                   "Active Fingerprint Mods | AB Tests", "All Released Mods | AB Tests",
                                                   "Released Mods | AB Tests Not in Fingerprint"};
    displayMode = mode;
    resourcesHeaderText.Show(headers[size_t(mode)]);
    // A map that hasn't arrived is shown as an empty one, so that the rows of the former mode
    // disappear.
    DisplayResources(GetResourcesForCurrentDisplayMode().value_or(ResourceMap()));
}

// Picks the resources of one kind out of the mixed map by a dynamic cast. Names are compared byte
// by byte, so "Zoo" comes before "apple", and resources without a name come first. Equal names
// keep the order of the map.
template <std::derived_from<TavroResource> Kind>
static std::vector<std::shared_ptr<Kind>> SortedByName(const ResourceMap &resources) {
    std::vector<std::shared_ptr<Kind>> found;
    for (const auto &[id, resource] : resources)
        if (auto one = std::dynamic_pointer_cast<Kind>(resource))
            found.push_back(std::move(one));
    std::ranges::stable_sort(found, {}, [](const std::shared_ptr<Kind> &each) { return each->Name.value_or(""); });
    return found;
}

// Relies on the flag that TakeResources has set, and doesn't look at the fingerprint itself.
static bool IsInFingerprint(const TavroResource &resource) { return resource.Tag == Value(true); }

// Adds the variant that the current fingerprint assigns to a test's id: a test "Shop" with the
// variant "B" becomes "Shop : B". Without a fingerprint or an assignment, only the name is shown.
// The copied table uses the same text.
std::string TavroDebugWidget::RowText(const TavroResource &resource) const {
    const std::string name = resource.Name.value_or("");
    const std::string *const variant =
        currentFingerprint ? Tavro::OrEmpty(currentFingerprint->Abtests).Find(resource.Id.value_or("")) : nullptr;
    return variant ? name + " : " + *variant : name;
}

void TavroDebugWidget::DisplayResources(const ResourceMap &resources) {
    // Generic in the list's type, as modifications and tests arrive in vectors of different types.
    // It replaces the whole content, and colours only the rows that aren't in the fingerprint.
    const auto show = [this](const Ref<ListViewIcons> &list, const auto &sorted) {
        std::vector<std::shared_ptr<IconListItem>> items;
        for (const auto &resource : sorted) {
            items.push_back(std::make_shared<IconListItem>(RowText(*resource)));
            if (!IsInFingerprint(*resource))
                items.back()->textColor = DesktopStyle::Current().colors.error;
        }
        list->DataSource()->Replace(std::move(items));
    };
    show(activeModsList, SortedByName<TavroModification>(resources));
    show(activeTestsList, SortedByName<TavroABTest>(resources));
}

// --- Copying to the clipboard ---

void TavroDebugWidget::OnCopyTavroInfo() {
    Device::SetClipboard(tavroInfoTextField.Text());
    LogToConsole("Tavro info copied");
}

namespace {

// A table of the live configuration's modifications and A/B tests, to be pasted into a spreadsheet.
class ResourceTable {
public:
    using NameOf = std::function<std::string(const TavroResource &resource)>;

    // Writes the whole table during construction, below the header line that text already holds by
    // then. The name function isn't kept, so it needs to live only that long.
    ResourceTable(const ResourceMap &resources, const NameOf &nameOf) : resources(resources) {
        for (const std::shared_ptr<TavroModification> &mod : SortedByName<TavroModification>(resources)) {
            // The same object is passed twice, once as a resource and once as a container, because
            // the cells come from both of its base types.
            AddContainer("Mod", *mod, *mod, nameOf(*mod));
            AddActions(mod->Actions);
            ++modCount;
        }
        for (const std::shared_ptr<TavroABTest> &test : SortedByName<TavroABTest>(resources)) {
            AddContainer("ABTest", *test, *test, nameOf(*test));
            // Each variant gets a row of its own, followed by its actions. A group "B" without
            // modulus results is written as "B ", with the space left at the end.
            for (const auto &[name, group] : Tavro::OrEmpty(test->Groups)) {
                AddLine(
                    {"", "Group/Variant", name + " " + (group.ModulusResults ? group.ModulusResults->ToString() : "")});
                AddActions(group.Actions);
            }
            ++testCount;
        }
    }

    // Has nine columns. Rows for modifications and tests fill eight, and only some actions fill
    // the last one.
    std::string text = "Type (Priority)\tSubType\tName[:Variant]\tStatus\tFingerprinted\tUpdatedAt\tUpdatedBy\tURL\t"
                       "URL (GEM)\n";
    int modCount = 0, testCount = 0;

private:
    // Tabs separate the cells and a line break ends the row, so the cells must contain neither.
    void AddLine(const std::vector<std::string> &cells) { text += Join("\t", cells) + "\n"; }

    void AddContainer(std::string_view kind, const TavroResource &resource,
                      const Tavro::ITavroResourceContainer &container, const std::string &name) {
        AddLine({Format("{0} ({1})", kind, container.Priority), "", name, container.State.value_or(""),
                 Format("{0}", IsInFingerprint(resource)), PexlarUtils::FormatEpochMilliseconds(resource.UpdatedAt),
                 resource.UpdatedBy.value_or(""), ProductionManager()->GetResourceURL(&resource)});
    }

    // The container holds only the ids of its actions. Those that aren't in the map being copied
    // are left out without a message.
    void AddActions(const Tavro::TextList &ids) {
        for (const std::string &id : Tavro::OrEmpty(ids)) {
            const std::shared_ptr<TavroAction> action = resources.Find<TavroAction>(id);
            if (!action)
                continue;
            const std::string type = action->Type.value_or("");
            const std::string url = ProductionManager()->GetResourceURL(action.get());
            std::vector<std::string> cells{"",
                                           "Action (" + type + ")",
                                           action->Name.value_or(""),
                                           "-",
                                           "-",
                                           PexlarUtils::FormatEpochMilliseconds(action->UpdatedAt),
                                           action->UpdatedBy.value_or(""),
                                           url};
            // Repeats the address in the ninth column for this type of action. Rows for other
            // types end after the eighth cell.
            if (type == Tavro::Constants::ActionType::GemEvent)
                cells.push_back(url);
            AddLine(cells);
        }
    }

    // Only a reference, so the map must outlive the table.
    const ResourceMap &resources;
};

}

void TavroDebugWidget::OnCopyActiveModsAndTests() {
    const std::optional<ResourceMap> &resources = GetResourcesForCurrentDisplayMode();
    // Happens only in the modes other than Combined, whose map always has a value.
    if (!resources)
        return LogToConsole("No Tavro resources to copy");
    const ResourceTable table(*resources, [this](const TavroResource &resource) { return RowText(resource); });
    // The map can also consist of nothing but other resources, such as actions. The clipboard then
    // keeps its content instead of getting a table with only a header.
    if (table.modCount + table.testCount == 0)
        return LogToConsole("No Active Mods/Tests to copy");
    Device::SetClipboard(table.text);
    LogToConsole(Format("Current Mods ({0})/Tests ({1}) copied", table.modCount, table.testCount));
}

// --- The console ---

void TavroDebugWidget::LogToConsole(std::string_view message, bool addTimestamp, bool replacePrevLine) {
    // The newest line is at the top, so the previous message is the text up to the first line
    // break: "b\na\n" becomes "a\n". If there is no line break, find returns npos, and adding 1
    // wraps it to 0, so nothing is erased. A message to be replaced later must therefore be a
    // single line.
    if (replacePrevLine)
        consoleText.erase(0, consoleText.find('\n') + 1);
    const std::string time = addTimestamp ? ToText(DateTime::Now(), "HH:mm:ss") + ": " : "";
    consoleText = time + std::string(message) + "\n" + consoleText;
    consoleTextField.Refresh();
}

// Returns a callback that prints a line. A line that tells how many polling attempts are left replaces the one before.
ProgressCallback TavroDebugWidget::ProgressToConsole() {
    // Wrapped in IfThere because the polling can go on after the widget is gone.
    return IfThere([this](const std::string &line) {
        LogToConsole(line, true, Contains(line, PexlarTavroManager::POLLING_FINGERPRINT_CHANGED_DESC));
    });
}

void TavroDebugWidget::OnCopyConsole() {
    // Copied before the message is logged, so the message isn't part of the copied text.
    Device::SetClipboard(consoleText);
    LogToConsole("Console copied");
}

void TavroDebugWidget::OnClearConsole() {
    consoleText.clear();
    consoleTextField.Refresh();
    // Goes to the engine's console instead of LogToConsole, which would put a line into the field
    // that has just been emptied.
    Console::Log("Console cleared");
}

void TavroDebugWidget::OnShowHelp() const {
    Device::OpenAddress(ServerRoot::Fill("{server}/console/production/help/device_groups"));
}

// --- Descriptions ---

void WidgetSettings::Describe(TypeDescription<WidgetSettings> type) {
    // This list is kept by hand, so a new setting has to be added here as well as to the struct.
    // It includes the staging texts, although no control edits them.
    type.Base<AbstractUserSettingsDefinition>()
        .Fields<&WidgetSettings::useCohorts, &WidgetSettings::blockMods, &WidgetSettings::blockABTests,
                &WidgetSettings::modsAndTestsStaging, &WidgetSettings::defaultModsAndTestsStaging,
                &WidgetSettings::modsAndTestsProd, &WidgetSettings::defaultModsAndTestsProd>();
}
DESCRIBED_TYPE(TavroDebugWidget::TavroDebugWidgetSettings, "LevelEditor.TavroDebugWidget.TavroDebugWidgetSettings")

void TavroDebugWidget::Describe(TypeDescription<TavroDebugWidget> type) { type.Base<Component>(); }
DESCRIBED_TYPE(TavroDebugWidget, "LevelEditor.TavroDebugWidget")

using ResourceDisplayMode = TavroDebugWidget::ResourceDisplayMode;
// Pairs each text with its value, so the order is free here, unlike that of the headers in
// OnChangedResourceDisplayMode. A new mode needs an entry in both places.
DESCRIBED_ENUM(TavroDebugWidget::ResourceDisplayMode, "LevelEditor.TavroDebugWidget.ResourceDisplayMode",
               {"Combined", ResourceDisplayMode::Combined},
               {"ActiveFingerprintOnly", ResourceDisplayMode::ActiveFingerprintOnly},
               {"AllReleased", ResourceDisplayMode::AllReleased},
               {"ReleasedInactive", ResourceDisplayMode::ReleasedInactive})

}
