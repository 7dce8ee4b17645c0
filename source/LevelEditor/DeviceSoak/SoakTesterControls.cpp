/*
 * Builds the soak test controls on a debug page and keeps them in step with the test's state.
 * Edits go straight into currentSoakTest, and most of them call InitializeSoakTest afterwards.
 * State changes pass through HandleUI, which only sets a mark; OnLateUpdate turns the mark into
 * one update of buttons and texts. AddTo therefore has to build the form first. For live play, a
 * strip of controls takes the place of the debug canvas's buttons and gives it back afterwards.
 * SoakTesterTool creates the widget and activates it once the page's updates run.
 */
#include "LevelEditor/DeviceSoak/SoakTesterDebugWidget.h"

#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Game/Debug/DebugMenu.h"
#include "Game/Debug/IDebugService.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Web/ServerRoot.h"

// The controls for soak tests on the game's debug canvas.
namespace LevelEditor {

using namespace Tarrowby;
using SoakWidget = SoakTesterDebugWidget;
using Test = WendalSoakTesterDefinition;
using SessionType = SoakWidget::SessionType;
using PresetTypes = SoakWidget::PresetTypes;

// AddTo compares statusText with this text to color it as an error, so a problem with another
// wording would look like an ordinary status.
static constexpr std::string_view NO_SOAK_TEST_SET = "No Soak Test Config Set";
static constexpr std::string_view SET_SOAK_TEST_VALID = "Soak Test Config is Valid";
static constexpr std::string_view INVALID_SOAK_TEST = "Invalid Soak Test";
static constexpr std::string_view SELECT_SOAK_NOT_PLAYING = "Soak Tester is Idle";
// Filled by ProgressText with the levels played, the levels in total and the games, as in "Playing
// level (3/20); Games played: 45".
static constexpr std::string_view SELECT_SOAK_PLAYING = "Playing level ({0}/{1}); Games played: {2}";
static constexpr std::string_view SELECT_SOAK_VALIDATING = "Soak Test is Validating";
static constexpr std::string_view SELECT_SOAK_SUMMARIZE = "Summary for {0} levels Available; {1} Games played";
static constexpr std::string_view LOADING_PEXLAR_ASSETS = "Loading Pexlar Assets";
static constexpr std::string_view LOADING_PEXLAR_ASSETS_FAILED = "Loading Pexlar Assets Failed";

// --- Session types and presets ---

static constexpr struct SessionTypeInfo {
    SessionType type;
    std::string_view name;
    // ShownSessionType searches for this pair of session type and play mode, so each row needs a
    // pair of its own.
    Test::SessionType sessionType;
    Test::PlayMode playMode;
} sessionTypeInfoDB[] = {
    {SessionType::ValidateLevelMappings, "ValidateLevelMappings", Test::SessionType::Custom1,
     Test::PlayMode::LiveModeAI},
    {SessionType::BlindPlay, "BlindPlay", Test::SessionType::Standard, Test::PlayMode::Blind},
    {SessionType::BlindTestLoad, "BlindTestLoad", Test::SessionType::TestLoadOnly, Test::PlayMode::Blind},
    {SessionType::BlindRUW, "BlindRUW", Test::SessionType::RunUntilWinLite, Test::PlayMode::Blind},
    {SessionType::LivePlay, "LivePlay", Test::SessionType::Standard, Test::PlayMode::LiveModeAI},
};

static constexpr struct PresetsInfo {
    PresetTypes type;
    std::string_view name;
    SessionType sessionType = SessionType::BlindPlay;
    int32_t maxAttempts = 1;
    // Counts from 1, with 0 for no scenario. Rows that leave it out get the first scenario;
    // GenerateLevelMappingAndTunings asks for none.
    int32_t scenarioIdx = 1;
} presetsInfoDB[] = {
    {PresetTypes::None, "None"},
    {PresetTypes::ValidateLevelMappings, "ValidateLevelMappings", SessionType::ValidateLevelMappings},
    {PresetTypes::WinabilityStandard, "WinabilityStandard", SessionType::BlindPlay, 100},
    {PresetTypes::WinabilityRunUntilWin, "WinabilityRunUntilWin", SessionType::BlindRUW},
    {PresetTypes::Loadability, "Loadability", SessionType::BlindTestLoad},
    {PresetTypes::GenerateLevelMappingAndTunings, "GenerateLevelMappingAndTunings", SessionType::BlindTestLoad, 1, 0},
};

// Returns the names in a table. Both tables are in the order of their enumerations, so the index of a name is the
// enumerator's value.
template <typename Table>
static std::vector<std::string> NamesIn(const Table &table) {
    std::vector<std::string> names;
    for (const auto &entry : table)
        names.emplace_back(entry.name);
    return names;
}

// Goes back from the test's two settings to one entry of the list: Standard with LiveModeAI gives
// LivePlay. A pair that isn't in the table is shown as BlindPlay, while the test keeps its values.
SessionType SoakWidget::ShownSessionType() const {
    const auto shown = std::ranges::find_if(sessionTypeInfoDB, [this](const SessionTypeInfo &info) {
        return info.sessionType == currentSoakTest->sessionType && info.playMode == currentSoakTest->playMode;
    });
    return shown == std::end(sessionTypeInfoDB) ? SessionType::BlindPlay : shown->type;
}

void SoakWidget::OnChangeSessionType(SessionType type) {
    // The enumerator is the row's index, so a new session type must take the same place in the
    // enumeration and in the table.
    const SessionTypeInfo &info = sessionTypeInfoDB[size_t(type)];
    currentSoakTest->sessionType = info.sessionType;
    currentSoakTest->playMode = info.playMode;
}

void SoakWidget::OnChangePresetType(PresetTypes type) {
    preset = type;
    // None is only remembered as the choice; the test keeps the settings it has.
    if (type == PresetTypes::None)
        return;
    // WinabilityStandard, for example, sets Standard and Blind through BlindPlay, then 1 to 100
    // attempts for each level and the first scenario.
    const PresetsInfo &info = presetsInfoDB[size_t(type)];
    OnChangeSessionType(info.sessionType);
    currentSoakTest->aiQuality = MoveAISettings::AIQuality::High;
    currentSoakTest->minAttemptsPerLevel = 1;
    currentSoakTest->maxAttemptsPerLevel = info.maxAttempts;
    currentSoakTest->tryLevelMapping = true;
    scenarioIdx = info.scenarioIdx;
    // The empty text selects all levels again. This call also initializes the test, so it must
    // follow the other assignments.
    OnSearchStringChanged({});
}

void SoakWidget::OnSearchStringChanged(std::string text) {
    // A text of fewer than two characters, thus also an empty one, means all levels. The test must
    // have at least one entry in searchLevelDirs, since the first is used unchecked.
    currentSoakTest->searchLevelDirs.front().searchStr =
        text.size() < 2 ? std::string(SoakTesterPlayerDevice::SEARCH_STRING_ALL) : std::move(text);
    InitializeSoakTest();
}

// --- Speed ---

static float InHundredths(float speed) { return std::nearbyint(speed * 100); }

// Reads the stored speed within its limits. SetPlaySpeed stores the value as given, so code that
// needs a usable speed should read it here.
float SoakWidget::PlaySpeed() const {
    return std::clamp(currentSoakTest->playSpeed, Test::PLAYSPEED_MIN, Test::PLAYSPEED_MAX);
}

void SoakWidget::SetPlaySpeed(float speed) {
    currentSoakTest->playSpeed = speed;
    // The label is optional. It shows the limited speed, which can differ from the stored one.
    if (playSpeedLabel)
        playSpeedLabel->SetText(Format("{0:F2}x", PlaySpeed()));
}

void SoakWidget::OnCyclePlaySpeed() {
    static constexpr float allowedSpeeds[] = {0.5F, 1, 2, 3, 4, 5};
    // Looks for the first allowed speed that isn't below the present scale, and the one after it
    // is chosen. A scale of 1 leads to 2, and 5 leads around to 0.5.
    const auto *const present = std::ranges::lower_bound(allowedSpeeds, FrameTime::Scale());
    // A scale above 5 has no entry and is left alone. The check also keeps present + 1 from going
    // past the end of the table.
    if (present == std::end(allowedSpeeds))
        return;
    const auto *const next = present + 1;
    // The speed must be stored as well as applied, because OnLateUpdate brings the scale back to
    // the stored speed during live play.
    SetPlaySpeed(next == std::end(allowedSpeeds) ? allowedSpeeds[0] : *next);
    FrameTime::SetScale(currentSoakTest->playSpeed);
}

void SoakWidget::OnPauseSoak() {
    levelPlayer->PauseSession(!levelPlayer->Paused());
    // Asks the player again after the call, so that the buttons show its actual state. One of the
    // two is visible at a time.
    pauseLiveButton->SetActive(!levelPlayer->Paused());
    unpauseLiveButton->SetActive(levelPlayer->Paused());
}

// --- Debug canvas ---

DebugMenu *SoakWidget::DebugCanvas() {
    const Norvex::ServiceRef<IDebugService> debug;
    // Null without a debug service or without its menu, so callers have to check the result.
    return debug ? debug->Menu() : nullptr;
}

void SoakWidget::EnableCanvas(bool isVisible) const {
    if (DebugMenu *const canvas = DebugCanvas())
        canvas->EnableCanvas(isVisible);
}

void SoakWidget::ShowLiveControls() {
    DebugMenu *const canvas = DebugCanvas();
    Transform *const strip = canvas ? canvas->MainDebugButtonContainer() : nullptr;
    if (!strip)
        return;
    // Only buttons that are active now are remembered, so those already hidden stay hidden when
    // HideLiveControls restores the strip. This happens before liveSoakControls joins the strip,
    // or it would be switched off with them.
    for (const Transform *const button : strip->Children())
        if (button->Host()->IsActiveSelf())
            cachedDebugButtons.emplace_back(button->Host());
    for (const Ref<SceneObject> &button : cachedDebugButtons)
        button->SetActive(false);
    pauseLiveButton->SetActive(true);
    unpauseLiveButton->SetActive(false);
    // Sets the speed to what it already is, just to bring the label up to date.
    SetPlaySpeed(currentSoakTest->playSpeed);
    liveSoakControls->GetTransform()->SetParent(strip, false);
    liveSoakControls->SetActive(true);
}

void SoakWidget::HideLiveControls() {
    // While the host is being destroyed, nothing is moved back under it and no button is touched.
    if (!liveSoakControls || Host()->IsEnding())
        return;
    liveSoakControls->SetActive(false);
    liveSoakControls->GetTransform()->SetParent(GetTransform(), false);
    // Taking the list out leaves it empty, so a second call switches nothing on. A button that has
    // disappeared meanwhile is skipped.
    for (const Ref<SceneObject> &button : std::exchange(cachedDebugButtons, {}))
        if (button)
            button->SetActive(true);
}

// --- The controls ---

void SoakWidget::SetStatus(SoakStatus status) {
    currentStatus = status;
    HandleUI();
}

// Hundreds of blind games can end in one frame, so the controls are only updated at its end.
void SoakWidget::HandleUI() {
    hasChanged = true;
    // The status text describes the chosen test, so it only changes while the tester is inactive.
    // In other states the last text stays.
    if (currentStatus != SoakStatus::Inactive)
        return;
    statusText = soakTestIsValid ? SET_SOAK_TEST_VALID : NO_SOAK_TEST_SET;
}

void SoakWidget::OnLateUpdate() {
    // The game sets other speeds on the way into a level, so the chosen speed is set again.
    if (currentStatus == SoakStatus::Playing && !currentSoakTest->IsBlindMode() && FrameTime::Scale() != PlaySpeed())
        FrameTime::SetScale(PlaySpeed());
    // The mark is cleared even if there is no form yet. Nothing is lost by that, as AddTo sets it
    // again when the form is built.
    if (!std::exchange(hasChanged, false) || !form.Root())
        return;
    using enum SoakStatus;
    const bool isIdle = StateCanChangeSoakTest();
    const bool isLoading = currentStatus == LoadingAssets || currentStatus == LoadingAssetsFailed;
    auto *const group = settings->GetComponent<CanvasGroup>();
    // The settings are locked and dimmed, not hidden, so that they can still be read during a
    // session.
    group->SetInteractable(isIdle);
    group->SetAlpha(isIdle ? 1 : 0.4F);
    // After a session Start stays available even if the test isn't valid; in the other idle states
    // it needs a valid test.
    startButton.SetShown(isIdle && (soakTestIsValid || currentStatus == Summarize));
    stopButton.SetShown(currentStatus == Playing);
    // Tied to the summary's text rather than to the end of a session, so it can appear while
    // levels are still being played.
    copySummaryButton.SetShown(currentStatus != Validating && !isLoading && !summaryBuilder.empty());
    reloadPexlarAssetsButton.SetShown(currentStatus == LoadingAssetsFailed);
    // Comes after the changes above and makes the form read its texts and values again.
    form.Refresh();
}

std::string SoakWidget::ProgressText() const {
    switch (currentStatus) {
    case SoakStatus::Inactive:
        return std::string(SELECT_SOAK_NOT_PLAYING);
    case SoakStatus::Validating:
        return std::string(soakTestIsValid ? SELECT_SOAK_VALIDATING : INVALID_SOAK_TEST);
    case SoakStatus::Playing:
        // If all levels are played, the total is LastLevelWhenPlayingAll instead of the size of
        // the list of levels.
        return Format(SELECT_SOAK_PLAYING, uniqueLevelsPlayed,
                      soakTesterPlayer->PlayingAllLevels() ? soakTesterPlayer->LastLevelWhenPlayingAll
                                                           : int32_t(soakTesterPlayer->LevelsToPlay().size()),
                      soakSession.totalGamesPlayed);
    case SoakStatus::Summarize:
        return Format(SELECT_SOAK_SUMMARIZE, uniqueLevelsPlayed, soakSession.totalGamesPlayed);
    case SoakStatus::LoadingAssets:
        return std::string(LOADING_PEXLAR_ASSETS);
    case SoakStatus::LoadingAssetsFailed:
        return std::string(LOADING_PEXLAR_ASSETS_FAILED);
    }
    // Only reached with a value that none of the cases names.
    return {};
}

void SoakWidget::OnShowHelp() const { Device::OpenAddress(ServerRoot::Fill(helpAddress)); }

void SoakWidget::AddTo(const DebugForm &page) {
    form = page;
    // The form asks for the widget through a Ref whenever it needs it, instead of keeping a plain
    // pointer.
    const auto tester = page.Of<SoakWidget>([self = Ref<SoakWidget>(this)] { return self.Get(); });
    tester.Text([](const SoakWidget &self) { return self.statusText; },
                {.name = "statusText", .color = [this] {
                     const bool isProblem = statusText == NO_SOAK_TEST_SET;
                     return Norvex::DesktopStyle::ColorNamed(isProblem ? "error" : "text");
                 }});
    tester.Text(&SoakWidget::ProgressText, {.name = "progressText"});
    const auto buttons = tester.Flow();
    // These four buttons are kept as members because OnLateUpdate shows and hides them by status.
    // The others stay in place.
    startButton = buttons.Button("Start", &SoakWidget::OnStartSoakTest);
    stopButton = buttons.Button("Stop", &SoakWidget::OnStopSoakTest);
    copySummaryButton = buttons.Button("Copy summary", &SoakWidget::OnCopySummary);
    reloadPexlarAssetsButton = buttons.Button("Load again", &SoakWidget::LoadPexlarAssets);
    buttons.Button("Check level mappings", &SoakWidget::OnValidateLevelMappings,
                   {.usable = [this] { return StateCanChangeSoakTest(); }});
    buttons.Button("Help", &SoakWidget::OnShowHelp);

    const auto box = page.AddChildBox("Soak test");
    settings = box.Root();
    // OnLateUpdate looks up this group to lock the box. The buttons above lie outside the box, so
    // Stop stays usable during a session.
    settings->AddComponent<CanvasGroup>();
    // Fetches the test anew through the widget, so the fields follow if currentSoakTest is
    // replaced.
    const auto test =
        box.Of<Test>([self = Ref<SoakWidget>(this)] { return self ? self->currentSoakTest.get() : nullptr; });
    // Makes a setter for one member of the test that stores the choice and then initializes the
    // test. The member pointer is copied into the inner function, which outlives this call.
    const auto initialize = [this](auto value) {
        return [this, value](Test &edited, const auto &chosen) {
            edited.*value = chosen;
            InitializeSoakTest();
        };
    };
    // A preset changes several other settings, so the whole form is refreshed after it.
    test.Choice(
        "Preset", NamesIn(presetsInfoDB), [this] { return int32_t(preset); },
        [this](int32_t chosen) { OnChangePresetType(PresetTypes(chosen)); }, {.then = AfterEdit::Refresh});
    test.Choice(
        "Session", NamesIn(sessionTypeInfoDB), [this] { return int32_t(ShownSessionType()); },
        [this](int32_t chosen) { OnChangeSessionType(SessionType(chosen)); });
    // The refresh matters for short texts, which OnSearchStringChanged replaces with the text for
    // all levels.
    test.Field(
        "Levels", [](const Test &shown) { return shown.searchLevelDirs.front().searchStr; },
        [this](const std::string &text) { OnSearchStringChanged(text); },
        {.name = "soakSearchInputField", .then = AfterEdit::Refresh, .hint = "lv5|lv10>lv20|epid3, or All"});
    test.Choice("AI", &Test::aiQuality, initialize(&Test::aiQuality));

    // An empty text means that the value isn't set.
    const auto addNumber = [&](std::string_view caption, int32_t Test::*value, int32_t unset, int32_t least) {
        // Adds a field for a whole number. Returning false refuses the input and leaves the old
        // value. For "Games, at least", "5" is stored, "-2" and "x" are refused, and an empty text
        // gives 1.
        test.Field(caption, value,
                   [this, value, unset, least](Test &edited, const std::string &text) {
                       const std::optional<int32_t> typed = text.empty() ? unset : TryParse<int32_t>(text);
                       if (!typed || *typed < least)
                           return false;
                       edited.*value = *typed;
                       // An emptied field stores its unset value without initializing the test,
                       // which happens only for a typed number.
                       if (!text.empty())
                           InitializeSoakTest();
                       return true;
                   },
                   {.then = AfterEdit::Refresh});
    };
    // The lowest int32_t as the limit lets every number through, so seeds can be negative. An
    // empty seed field stores -1.
    constexpr int32_t anyNumber = std::numeric_limits<int32_t>::lowest();
    addNumber("Games, at least", &Test::minAttemptsPerLevel, 1, -1);
    addNumber("Games, at most", &Test::maxAttemptsPerLevel, 1, -1);
    addNumber("Seed", &Test::seedOverride, -1, anyNumber);
    addNumber("Seed of the AI", &Test::seedOverrideAI, -1, anyNumber);
    test.Switch("Shuffle levels", &Test::shuffleLevels, initialize(&Test::shuffleLevels));
    test.Switch("Levels as they are mapped", &Test::tryLevelMapping, initialize(&Test::tryLevelMapping));

    // The extra first entry moves each scenario up by one: choice 0 is none, and choice 1 is
    // scenarios[0].
    std::vector<std::string> names{"<NONE>"};
    std::ranges::transform(scenarios, std::back_inserter(names), &SessionScenario::name);
    // The scenario belongs to the widget, not to the test, so choosing one doesn't initialize the
    // test. Only the description has to be shown again.
    test.Choice(
        "Scenario", names, [this] { return scenarioIdx; }, [this](int32_t chosen) { scenarioIdx = chosen; },
        {.refreshes = {"scenarioDesc"}});
    // Takes off the one that "<NONE>" added. Presets can set the index to 1 directly, so the list
    // needs at least one scenario.
    test.Text(
        [this] { return scenarioIdx > 0 ? scenarios[size_t(scenarioIdx) - 1].description : "No scenario selected"; },
        {.name = "scenarioDesc"});

    const auto speed = test.Row();
    // The slider works in whole numbers, so it holds hundredths: a speed of 1.25 is 125 here and
    // is divided by 100 on the way back. InHundredths rounds, because a product just below a whole
    // number would otherwise lose a hundredth in the conversion to int32_t.
    const DebugRow slider = speed.Slider(
        "Play speed", [this] { return int32_t(InHundredths(PlaySpeed())); },
        [this](int32_t hundredths) {
            SetPlaySpeed(float(hundredths) / 100);
            InitializeSoakTest();
        },
        {.from = InHundredths(Test::PLAYSPEED_MIN),
         .to = InHundredths(Test::PLAYSPEED_MAX),
         .refreshes = {"playSpeedSliderInputField"}});
    // The slider's own number would show hundredths.
    if (Transform *const number = slider.Object() ? slider.Object()->GetTransform()->Find("Number") : nullptr)
        number->Host()->SetActive(false);
    speed.Field(
        "", [this] { return Format("{0:F2}", InHundredths(PlaySpeed()) / 100); },
        [this](const std::string &text) {
            const std::optional<float> typed = TryParse<float>(text);
            // NaN has to be refused: clamping wouldn't remove it, and it differs from every scale,
            // so OnLateUpdate would set it each frame. Numbers outside the limits are accepted,
            // and the refresh shows them limited.
            if (!typed || std::isnan(*typed))
                return false;
            SetPlaySpeed(*typed);
            InitializeSoakTest();
            return true;
        },
        {.name = "playSpeedSliderInputField", .then = AfterEdit::Refresh});
    // Sets the mark, so that the next OnLateUpdate gives the new buttons their right visibility.
    HandleUI();
}

void SoakTesterTool::BindOrGenerateUI(DebugForm &page) {
    const Norvex::ServiceRef<IDebugService> debug;
    const DebugMenu *const canvas = debug ? debug->Menu() : nullptr;
    // Without a tester to copy or a debug canvas, the page simply gets no soak test controls.
    if (!soakTester || !canvas)
        return;
    // The tester becomes a sibling of the canvas, not one of its children.
    const Ref<SoakTesterDebugWidget> tester = Instantiate(soakTester, canvas->GetTransform()->Parent());
    // Builds the controls while the tester is still inactive, so the form exists when OnLateUpdate
    // first runs.
    tester->AddTo(page);
    // Updates only run while the group is unfolded. Until then the tester stays inactive, as activating it loads the
    // workbench's large configuration.
    page.RunEveryUpdateUntilClosed([tester] { tester->Host()->SetActive(true); });
}
void SoakTesterTool::Describe(TypeDescription<SoakTesterTool> type) {
    type.Base<AbstractCanvasTool>().Fields<&SoakTesterTool::soakTester>();
}
DESCRIBED_TYPE(SoakTesterTool, "LevelEditor.SoakTesterTool")

}
