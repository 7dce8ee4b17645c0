#include "LevelEditor/Soak/SoakTesterPlayer.h"

#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"
#include "Game/Flow/IGameController.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Configuration/GameBeside.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"
#include "LevelEditor/LiveOps/PexlarTavroManager.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include <ranges>

namespace LevelEditor {

using namespace MatchGame;
using StatType = SoakGameStats::StatType;
using StopConditions = SoakTesterDefinition::StopConditions;
using SessionType = SoakTesterDefinition::SessionType;

template <typename... Arguments>
static void Tell(const std::function<void(Arguments...)> &callback, std::type_identity_t<Arguments>... arguments) {
    if (callback)
        callback(arguments...);
}

void SoakTesterPlayer::SetCurrentGameStats(Stats stats) {
    currentGameStats = std::move(stats);
    Tell(OnSetCurrentGameStats);
}

void SoakTesterPlayer::SetCurrentLevelIndex(int32_t index) {
    currentLevelIndex = index;
    Tell(OnSetNextLevel, index);
}

// --- Releasing the level ---

// Whether the game uses the level: from before the level's board is shown until another level is chosen.
static bool IsInGame(const AbstractLevelDefinition *level) {
    const PexlarConfig *const workbench = PexlarConfig::Instance();
    const auto *const levels = workbench ? workbench->ResolveService<ILevelManager>() : nullptr;
    return level && levels && levels->GetLevelDefinition() == level;
}

static bool IsBeingPlayed() {
    const auto *const flow = PexlarConfig::Instance()->ResolveService<Tarrowby::IGameController>();
    return flow && flow->IsInState(Tarrowby::GameControllerState::PLAY_GAME_STATE);
}

// Keeps the copy until the game has left the level. Wins the level if it is still open, as that is the shortest way
// out.
static Routine KeepUntilLeft(std::unique_ptr<AssetLoader::Draft> copy, Ref<AbstractLevelDefinition> level) {
    bool isLeaving = false;
    do {
        co_await NextFrame();
        if (!isLeaving && IsInGame(level.Get()) && IsBeingPlayed()) {
            isLeaving = true;
            Norvex::Services::Event()->Dispatch<QuickWinLevel>();
        }
    } while (IsInGame(level.Get()));
    // The level's views are destroyed at the end of the frame.
    co_await NextFrame();
}

void SoakTesterPlayer::LetGoOfLevel() {
    const PexlarConfig *const workbench = PexlarConfig::Instance();
    GameBeside *const beside = workbench ? workbench->configInjector.Get() : nullptr;
    // A running game may still use the copy of the level, so the copy is kept until the game has left it. If the
    // workbench is being closed, the game ends at once, and nothing needs the copy.
    if (levelCopy && IsInGame(currentLevel.Get()) && beside && beside->Host()->IsActiveInHierarchy())
        beside->StartRoutine(KeepUntilLeft(std::move(levelCopy), currentLevel));
    currentLevel = {};
    levelCopy = nullptr;
}

// --- The session ---

void SoakTesterPlayer::StartTests(int32_t forceScenarioIdx) {
    LevelPlayer->DropGames();
    LetGoOfLevel();
    playConfig = nullptr;
    goesOnAfterStop = hasEnded = false;
    Session->ResetAll(SoakSettings->scenarios, forceScenarioIdx);
    SetNextScenario(true, [this](const SetNextSessionCBParams &answer) {
        const PexlarConfigSoakTester *const config = PexlarConfigSoakTester::Current();
        if (config && config->rpcDefs.soakStart.IsValid())
            config->rpcDefs.soakStart.ExecuteStatic({ToValue(SoakSettings.Get()), ToValue(ConsoleLogger.Get())});
        Tell(OnScenarioSet, answer, true);
        PlaySelectedLevel(true);
    });
}

void SoakTesterPlayer::SetNextScenario(bool initialUse, const SoakSession::ScenarioCallback &onScenarioSet) {
    Session->SetNextScenario(*SoakSettings, ConsoleLogger.Get(), initialUse,
                             [=, this](const SetNextSessionCBParams &answer) {
                                 const SessionScenario *const scenario = Session->currentScenario();
                                 UpdateMarkings(scenario ? scenario->deviceGroupMarking : PexlarDeviceGroupMarking(),
                                                Action(this, [=] { onScenarioSet(answer); }));
                             });
}

void SoakTesterPlayer::UpdateMarkings(PexlarDeviceGroupMarking marking, const Action &onUpdated) {
    if (!marking.enabled && !hasMarkings)
        return onUpdated();
    hasMarkings = marking.enabled;
    if (!hasMarkings)
        marking = {.enabled = true};

    const auto finish = [onUpdated, console = ConsoleLogger](const std::string &problem) {
        if (console && !problem.empty())
            console->NewLine("Error updating device group markings: " + problem, nullptr, Norvex::InfoType::Error);
        onUpdated();
    };
    // The game uses the production environment, whichever one the tools work on.
    const auto manager = PexlarTavroManager::For(PexlarTavroManager::EnvironmentType::Production);
    manager->GetDeviceGroup()->Then([=](const PexlarError &found) {
        const auto group = found.NoError() ? found.data.UnboxShared<TavroDeviceGroup>() : nullptr;
        if (!group)
            return finish(found.NoError() ? "choose a device group in the user's settings" : found.ErrorMessage());
        // The manager would report an update without changes as an error.
        if (marking.GetHashCode() == manager->deviceGroupUpdateArtifacts().prevMarkingsHash)
            return finish("");
        manager->UpdateDeviceGroupMarkings(marking, group->Name.value_or(""))->Then([=](const PexlarError &updated) {
            finish(updated.NoError() ? "" : updated.ErrorMessage());
        });
    });
}

void SoakTesterPlayer::EndSession() {
    hasEnded = true;
    UpdateMarkings({}, {});
}

void SoakTesterPlayer::OnDestroyed() {
    EndSession();
    // Keeps a level that isn't on the screen, as background threads may still be playing it.
    if (IsInGame(currentLevel.Get()))
        LetGoOfLevel();
}

int32_t SoakTesterPlayer::GetNextLevelIndex(bool &cycleEnded) {
    cycleEnded = currentLevelIndex + 1 >= std::ssize(levelsToPlay);
    return cycleEnded ? 0 : currentLevelIndex + 1;
}

// --- Playing a game ---

void SoakTesterPlayer::TryLevelMapping(SoakTesterLevelLoadInfo &levelLoadInfo) const {
    if (!SoakSettings->TryLevelMapping())
        return;
    const auto mapped = std::make_shared<SoakTesterLevelLoadInfo>(levelLoadInfo);
    PexlarConfigSoakTester::Call(&PexlarConfigSoakTester::RPCs::tryLevelMapping, {Value::Box(mapped)});
    levelLoadInfo = *mapped;
}

void SoakTesterPlayer::LoadLevel(SoakTesterLevelLoadInfo &levelLoadInfo,
                                 const std::function<void(bool)> &onLevelLoaded) {
    // The previous scenario may have replaced the level by another one.
    levelLoadInfo.MappedFullPath.clear();
    levelLoadInfo.Number = 0;
    TryLevelMapping(levelLoadInfo);
    const std::string path = levelLoadInfo.FinalPath();
    if (!levelCopy || loadedPath != path) {
        LetGoOfLevel();
        loadedPath = path;
        const std::string below = AssetStore::Below(path).value_or("");
        const std::string identifier(ContentIndex::IdentifierOf(below));
        ContentLoader &content = ContentLoader::Current();
        const EditedFile *const shown = levelPage ? levelPage->FileOfAsset() : nullptr;
        const auto text = identifier.empty()               ? std::nullopt
                          : shown && shown->Path() == path ? std::optional(shown->Text())
                                                           : content.LoadText(identifier + ".json");
        if (text)
            levelCopy = std::make_unique<AssetLoader::Draft>(content, identifier, *text);
        if (levelCopy && levelCopy->Problems().empty()) {
            for (const AssetLoader::Part &part : levelCopy->Parts()) {
                if (part.key.empty())
                    currentLevel = dynamic_cast<AbstractLevelDefinition *>(part.asset.Get());
            }
        }
    }
    onLevelLoaded(bool(currentLevel));
}

void SoakTesterPlayer::PlaySelectedLevel(bool newLevel) {
    SetCurrentGameStats(nullptr);
    PexlarConfig *const workbench = PexlarConfig::Instance();
    if (auto *const sound = workbench ? workbench->ResolveService<Norvex::SoundSettings>() : nullptr) {
        using Audio = SoakTesterDefinition::AudioMode;
        sound->SetSfxOn(std::ranges::count(SoakSettings->audioMode, Audio::SoundOn) > 0);
        sound->SetMusicOn(std::ranges::count(SoakSettings->audioMode, Audio::MusicOn) > 0);
    }
    if (currentLevelIndex < 0 || currentLevelIndex >= std::ssize(levelsToPlay))
        return;
    const auto index = size_t(currentLevelIndex);
    LoadLevel(levelsToPlay[index], [this, index, newLevel](bool success) {
        // The session was stopped while the level was being loaded.
        if (hasEnded)
            return Tell(OnStopSessionEarly);
        SoakTesterLevelLoadInfo &entry = levelsToPlay[index];
        entry.LevelLoaded = success;
        Tell(OnLevelLoad, entry, success);
        if (success)
            return PlayLevelLoaded(entry, newLevel);
        if (hasEnded)
            return;
        Session->SetNewLevel(currentLevel, entry, newLevel, SoakSettings->playMode);
        StartRoutine(PassOver());
    });
}

std::shared_ptr<PlayConfig> SoakTesterPlayer::CreatePlayConfig(const SoakTesterLevelLoadInfo &levelLoadInfo) {
    const SoakTesterDefinition &settings = *SoakSettings;
    const SessionScenario *scenario = Session->currentScenario();
    if (settings.sessionType == SessionType::ValidateOnly && Session->numScenarios() > 0) {
        if (PexlarConfig *const workbench = PexlarConfig::Instance())
            workbench->ShowNotifyAutohide("Skipping Scenarios since session type is ValidateOnly", 5);
        scenario = nullptr;
    }
    auto config = std::make_shared<PlayConfig>();
    config->levelDef = currentLevel;
    config->levelLoadInfo = levelLoadInfo;
    config->runType = settings.sessionType;
    config->playMode = settings.playMode;
    config->seedOverride = settings.seedOverride;
    config->seedOverrideAI = settings.seedOverrideAI;
    config->maxAiMoves = settings.maxAiMoves;
    using enum MoveAISettings::AIQuality;
    config->aiQuality = scenario && scenario->aiQuality != UseBaseDef ? scenario->aiQuality : settings.aiQuality;
    if (config->aiQuality == UseBaseDef)
        config->aiQuality = LevelPlayer->DefaultAIQuality();
    config->useAIStrategy = settings.useStrategy;
    config->autoFirePowers = settings.autoFirePowers;
    if (scenario)
        config->scenario = *scenario;
    config->onComplete = [this](const Stats &stats, bool wasStopped) {
        const bool goesOn = std::exchange(goesOnAfterStop, false);
        OnReturnToMap(goesOn ? nullptr : stats, wasStopped && !goesOn);
    };
    config->maximizeBlindModeSpeed = settings.maximizeBlindModeSpeed;
    config->logMovesFlags = settings.logMovesFlags;
    config->isFullSoakTester = IsEditorSoak();
    config->blockRemapping = settings.blockRemapping;
    config->onUpdateLevelTuningDetails = OnUpdateLevelTuningDetails;
    config->tryLevelMapping = settings.TryLevelMapping();
    config->igbPanel = IgbPanel;
    config->data = SoakSettings;
    // Games that run ahead can't be paused between two moves.
    if (!settings.pauseOnEveryMove && settings.pauseOnMoveNums.empty())
        config->gamesAhead = std::max({settings.minAttemptsPerLevel, settings.maxAttemptsPerLevel, 1});
    return config;
}

void SoakTesterPlayer::PlayLevelLoaded(const SoakTesterLevelLoadInfo &levelLoadInfo, bool newLevel) {
    Session->SetNewLevel(currentLevel, levelLoadInfo, newLevel, SoakSettings->playMode);
    if (newLevel || !playConfig)
        playConfig = CreatePlayConfig(levelLoadInfo);
    const Stats begun = LevelPlayer->PlayLevel(playConfig);
    if (!begun) {
        // This level can't be played, so it isn't tried again.
        levelsToPlay[size_t(currentLevelIndex)].LevelLoaded = false;
        StartRoutine(PassOver());
        return;
    }
    SetCurrentGameStats(begun);
    Tell(OnStartLevel, newLevel);
}

bool SoakTesterPlayer::StopTests(bool doOnReturnToMap, bool stopSession) {
    goesOnAfterStop = doOnReturnToMap && !stopSession;
    hasEnded = hasEnded || stopSession;
    // There is no game to stop, as the next level is still being loaded.
    if (stopSession && !currentGameStats)
        return true;
    return LevelPlayer->StopSession();
}

// --- After a game ---

void SoakTesterPlayer::OnReturnToMap(const Stats &gameStats, bool stopSession) {
    if (stopSession)
        return Tell(OnStopSessionEarly);
    SetCurrentGameStats(gameStats);
    BookResult(gameStats);
    if (hasEnded)
        Tell(OnStopSessionEarly);
    else
        GoOn();
}

void SoakTesterPlayer::BookResult(const Stats &gameStats) {
    if (gameStats) {
        Session->AddGamePlayed(*gameStats);
        Tell(OnGameComplete, levelsToPlay[size_t(currentLevelIndex)]);
    }
    if (!gameStats || !gameStats->gameWon())
        Session->IncrementTotalGamesLost();
    else if (gameStats->GetStat(StatType::DB_EXTRA_MOVES_MADE) >= 1)
        Session->IncrementTotalGamesWonDB();
    else
        Session->IncrementTotalGamesWon();
}

// Whether all recent games have failed before their first move. If that happens to the first game of a level, or to ten
// games in a row, further games would fail, too. A single later failure may be due to its seed.
static bool HaveFailedToBegin(const std::vector<SoakGameStats> &games) {
    return std::ranges::all_of(games | std::views::reverse | std::views::take(10), [](const SoakGameStats &game) {
        return !game.errorString.empty() && game.GetStat(StatType::MOVES_MADE) <= 0;
    });
}

bool SoakTesterPlayer::IsLevelDone(const Stats &gameStats, const SoakTesterLevelLoadInfo &entry) const {
    if (SoakSettings->ProcessingOnly() || !entry.LevelLoaded.value_or(false) ||
        (gameStats && HaveFailedToBegin(Session->gameStatsList)))
        return true;
    if (gameStats && gameStats->gameWon())
        return Session->gamesPlayed() >= SoakSettings->minAttemptsPerLevel;
    return SoakSettings->maxAttemptsPerLevel > 0 && Session->gamesPlayed() >= SoakSettings->maxAttemptsPerLevel;
}

void SoakTesterPlayer::GoOn() {
    if (!IsLevelDone(currentGameStats, levelsToPlay[size_t(currentLevelIndex)])) {
        Tell(OnScenarioRepeat);
        return PlaySelectedLevel(false);
    }
    // Drops games that were begun in advance, but aren't needed.
    LevelPlayer->DropGames();
    bool hasPassEnded = true;
    int32_t next = currentLevelIndex;
    if (SoakSettings->stopCondition != StopConditions::Level)
        next = GetNextLevelIndex(hasPassEnded);
    Tell(OnScenarioSummarize);
    if (!hasPassEnded)
        return PlayNextLevel(next);
    Tell(OnScenarioComplete);
    // Bound to this, as the callback may be called much later: the game may have to restart first.
    SetNextScenario(false, Delegate<void(const SetNextSessionCBParams &)>(this, [=, this](const auto &answer) {
                        Tell(OnScenarioSet, answer, false);
                        if (answer.stopSession)
                            Tell(OnSessionComplete);
                        else
                            PlayNextLevel(next);
                    }));
}

void SoakTesterPlayer::PlayNextLevel(int32_t index) {
    SetCurrentLevelIndex(index);
    PlaySelectedLevel(true);
}

// Waits a frame before the next level, so that the program doesn't freeze when many levels in a row can't be played.
Routine SoakTesterPlayer::PassOver() {
    co_await NextFrame();
    OnReturnToMap(std::make_shared<SoakGameStats>(), false);
}

void SoakTesterPlayer::Describe(TypeDescription<SoakTesterPlayer> type) { type.Base<Component>(); }
DESCRIBED_TYPE(SoakTesterPlayer, "LevelEditor.SoakTesterPlayer")

}
