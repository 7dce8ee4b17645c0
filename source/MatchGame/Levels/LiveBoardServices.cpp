/*
 * Supplies boards with configuration, level data, animation lengths and logging by forwarding each
 * request to engine services. Configuration is assembled from several config roots into a
 * snapshot, appended to a list and published through an atomic pointer, so a reader gets a
 * finished snapshot without a lock. A new snapshot is made at construction, on a config change,
 * when the colour override changes, and after a level unload that applied new gameplay settings. A
 * board that keeps its shared pointer stays on the snapshot it started with.
 */
#include "MatchGame/Levels/LiveBoardServices.h"

#include "MatchGame/Board/BlockModel.h"
#include "MatchGame/Levels/IBoardStatsCollector.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/ILevelManager.h"
#include "MatchGame/Simulator/MatchGameConfig.h"

#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/Configuration/ConfigRootCache.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/UI/Motion/Tween.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/AnimationClip.h"

namespace MatchGame {

using namespace Norvex;

LiveBoardServices::LiveBoardServices(ConfigRootCache &roots, EventService &events,
                                     const IGameplayModifierService &modifiers)
    : roots(roots), events(events), modifiers(modifiers) {
    // Must come before Bind: Configuration() dereferences `current`, which is null until the first
    // snapshot has been published.
    ReadConfiguration();
    events.AddEventHandler<ConfigChangeEvent>(this, &LiveBoardServices::ReadConfiguration);
    events.AddEventHandler<LevelUnloadComplete>(this, &LiveBoardServices::OnLevelUnloaded);
    Bind(this);
}

LiveBoardServices::~LiveBoardServices() {
    EndLife();
    // Another instance may have been bound in the meantime. Unbinding without this check would cut
    // the boards off from that one.
    if (&BoardServices::Current() == this)
        Bind(nullptr);
}

// --- Configuration ---

// Settings whose root or section is missing keep their defaults: not every game has them all.
std::shared_ptr<BoardConfiguration> ReadBoardConfiguration(const ConfigRootCache &roots) {
    // Starts from a fresh object at each call, so nothing that an earlier ApplyTo wrote carries
    // over when a root has since disappeared.
    auto configuration = std::make_shared<BoardConfiguration>();
    // Copies a section over the defaults only if the root really has it; a root can exist while
    // one of its sections is empty.
    const auto take = [](const auto &section, auto &own) {
        if (section)
            own = *section;
    };
    if (const auto *root = roots.TryGet<IGameplayConfigProvider>())
        take(root->GetGameplayConfig(), configuration->gameplay);
    if (const auto *root = roots.TryGet<IEffectConfigProvider>())
        take(root->GetEffectConfig(), configuration->effects);
    if (const auto *root = roots.TryGet<IBlockConfigProvider>())
        take(root->GetBlockConfig(), configuration->blocks);
    if (const auto *root = roots.TryGet<IDooberConfigProvider>())
        take(root->GetDooberConfig(), configuration->doobers);
    // The two ApplyTo calls follow the plain sections because they write into the same object.
    // Where both touch a setting, the later one wins, so their order matters.
    if (const auto *board = roots.TryGet<MatchGameConfig>())
        board->ApplyTo(*configuration);
    if (const auto *newGameplay = roots.TryGet<NewGameplayConfig>())
        newGameplay->ApplyTo(*configuration);
    return configuration;
}

void LiveBoardServices::ReadConfiguration() {
    const std::shared_ptr<BoardConfiguration> configuration = ReadBoardConfiguration(roots);
    // An override beats the configured value, even when it is false. It is applied before
    // publishing, because snapshots are const to their readers.
    configuration->useRuntimeColorSystem = runtimeColorOverride.value_or(configuration->useRuntimeColorSystem);
    // A deque keeps its elements in place when it grows at the end, so pointers to earlier entries
    // stay valid. With a vector, a reader on another thread could be left with a dangling
    // `current`. The pointer is stored only after the entry is complete.
    current = &configurations.emplace_back(configuration);
}

void LiveBoardServices::OverrideRuntimeColorSystem(std::optional<bool> isOn) {
    // Stores the new override and compares it with the old one in one step. Going from nullopt to
    // false counts as a change, even if the configured value is already false; true to true does
    // nothing.
    if (std::exchange(runtimeColorOverride, isOn) != isOn)
        ReadConfiguration();
}

void LiveBoardServices::OnLevelUnloaded() {
    // New gameplay settings are applied between levels rather than during one. Configuration is
    // read again only if Apply reports a change, which avoids adding an identical snapshot after
    // each level.
    auto *newGameplay = roots.TryGet<NewGameplayConfig>();
    if (newGameplay && newGameplay->Apply())
        ReadConfiguration();
}

// --- The level and its player ---

const AbstractLevelDefinition *LiveBoardServices::CurrentLevel() const {
    // The level manager is looked up at each call and may be absent, as may a loaded level.
    // Callers have to expect nullptr.
    const auto *levels = Services::Container().ResolveOpt<ILevelManager>();
    return levels ? levels->LoadedLevel() : nullptr;
}

int32_t LiveBoardServices::Explosiveness() const {
    // Without a stats collector the value is 0, so callers need no check of their own.
    const auto *stats = Services::Container().ResolveOpt<IBoardStatsCollector>();
    return stats ? stats->Explosiveness() : 0;
}

float LiveBoardServices::DurationOf(const TweenDefinition &tween) const { return tween.Duration(); }
float LiveBoardServices::DurationOf(const Hostside::AnimationClip &clip) const { return clip.Length(); }

void LiveBoardServices::OnEffectorComplete(const BlockModel &block, const BreakContext *context,
                                           std::span<BlockModel *const> effectedBlocks) const {
    // The event holds pointers to the block, the context and the effected blocks, not copies. They
    // have to stay alive for as long as a handler uses them.
    BoardEffectorComplete event;
    event.blockModel = &block;
    event.breakContext = context;
    for (const BlockModel *effected : effectedBlocks)
        event.effectedBlocks.emplace(effected->key, effected);
    events.Dispatch(event);
}

// --- Logging ---

namespace {

void Log(LogLevel level, std::string_view category, std::string_view context, const std::string &message) {
    // The category becomes part of the logger's name: "Board" logs to "MatchGame.Board". Context
    // and message are passed as arguments, so the format string stays fixed whatever they contain.
    LoggingService::GetLogger("MatchGame." + std::string(category)).Log(level, "{0}: {1}", context, message);
}

}

void LiveBoardServices::LogError(std::string_view category, std::string_view context,
                                 const std::string &message) const {
    Log(LogLevel::Error, category, context, message);
}
void LiveBoardServices::LogWarning(std::string_view category, std::string_view context,
                                   const std::string &message) const {
    Log(LogLevel::Warn, category, context, message);
}
void LiveBoardServices::LogInfo(std::string_view category, std::string_view context, const std::string &message) const {
    Log(LogLevel::Info, category, context, message);
}

// --- Installation ---

void LiveBoardServices::Describe(TypeDescription<LiveBoardServices> type) {
    // The parameter types are listed in the order of the constructor's parameters; a change to one
    // needs the same change here.
    type.Interface<BoardServices>().Constructor<ConfigRootCache &, EventService &, IGameplayModifierService &>();
}
DESCRIBED_TYPE(LiveBoardServices, "MatchGame.LiveBoardServices")

using BoardServicesInstaller = AbstractServiceInstaller<BoardServices, LiveBoardServices>;
using GameplayModifierServiceInstaller = AbstractServiceInstaller<IGameplayModifierService, GameplayModifierService>;
DESCRIBED_TYPE(BoardServicesInstaller, "MatchGame.BoardServicesInstaller")
DESCRIBED_TYPE(GameplayModifierServiceInstaller, "MatchGame.GameplayModifierServiceInstaller")

}
