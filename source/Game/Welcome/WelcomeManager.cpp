/*
 * Runs the data side of the welcome screen: it loads the templates, turns the configured layouts
 * into flat lists for the carousel, and lists the events and achievements. Work starts in
 * Initialize, once the AppInitialized blockade is lifted, and a loading blockade then stands until
 * the templates are there. The layouts are rebuilt at each change of the configuration, whereas
 * the tips are shuffled and the events listed at each start of the welcome screen. The installer
 * at the end hands the authored template definitions over through the Config.
 */
#include "Game/Welcome/WelcomeManager.h"

#include "Game/Achievements/IAchievementModel.h"
#include "Game/Configuration/Constants/BoosterNames.h"
#include "Game/Events/LaunchEvents.h"
#include "Game/UI/Validators/ValidatorRules.h"
#include "Game/Welcome/WelcomeConfig.h"
#include "Game/Welcome/WelcomeScreenEventConfig.h"
#include "Game/Welcome/WelcomeTemplateComponents.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/LiveEvents/TimeboxModelManager.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/ChosenServiceInstaller.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/Priority.h"
#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

#include <deque>
#include <set>

namespace Tarrowby {

using namespace Norvex;

// Puts null first, then layouts with a priority in ascending order, then those without one: null,
// 5, 20, none. Equal elements, and two layouts without a priority, compare as false both ways, as
// the sort algorithms require. With a stable sort they keep their configured order.
bool WelcomeFeaturedLayoutPriorityComparer::operator()(const WelcomeFeaturedLayout *x,
                                                       const WelcomeFeaturedLayout *y) const {
    if (x == y || !x || !y)
        return x != y && !x;
    const auto first = dynamic_cast<const IWelcomeFeaturedPriorityLayout *>(x);
    const auto second = dynamic_cast<const IWelcomeFeaturedPriorityLayout *>(y);
    return first && (!second || first->Priority() < second->Priority());
}

WelcomeManager::WelcomeManager(const Config &config)
    : definitions(config.definitions), random(Randomizer::RandomSeed()) {
    Services::Blockade()->WhenNotBlocked(BlockadeType::AppInitialized, Action(this, &WelcomeManager::Initialize));
}

void WelcomeManager::Initialize() {
    // Called directly for the first build, as the handler below only serves later changes.
    UpdateFeaturedLayouts();
    Services::Event()->AddEventHandler<WelcomeScreenStartEvent>(this, &WelcomeManager::OnWelcomeScreenStart);
    Services::Event()->AddEventHandler<ConfigChangeEvent>(this, &WelcomeManager::UpdateFeaturedLayouts);
    // The token has to exist before the routine starts: without definitions there is nothing to
    // wait for, and the routine goes straight on to resetting it.
    loadingToken.emplace(this, int(BlockadeType::Loading));
    Services::Blockade()->Add(*loadingToken);
    Services::Async()->StartRoutine(LoadTemplates({this, [this] { loadingToken.reset(); }}));
}

// --- Templates ---

Routine WelcomeManager::LoadTemplates(Action onComplete) {
    // The number of templates to wait for, set before the first load because OnTemplateLoaded
    // lowers it for a repeated type. Of five definitions, two of them with the same type, four
    // templates enter the map and toLoad drops to 4, which ends the wait below.
    toLoad = definitions.size();
    for (const Ref<WelcomeFactoryDefinition> &definition : definitions) {
        const auto onLoaded = [this, definition](const Ref<SceneObject> &loaded) {
            OnTemplateLoaded(*definition, loaded);
        };
        Services::Asset()->Load<SceneObject>(definition->Template())->WithValue({this, onLoaded});
    }
    while (factoryTemplates.size() < toLoad)
        co_await NextFrame();
    onComplete();
}

void WelcomeManager::OnTemplateLoaded(const WelcomeFactoryDefinition &definition, const Ref<SceneObject> &loaded) {
    if (factoryTemplates.emplace(definition.Type(), loaded).second)
        return;
    // The type has its template already, so the map will not grow for this definition. Without the
    // decrement, LoadTemplates would wait forever.
    --toLoad;
    Services::GetLogger<WelcomeManager>().Error("Welcome Manager Duplicate Key Detected! {0} {1} {2}",
                                                definition.Type(), definition.Name(), definition.Template().GUID());
}

std::unique_ptr<WelcomeScreenFactory> WelcomeManager::CreateWelcomeScreenFactory(Transform *factoryParent) {
    // Only the first definition of each type is used, as factoryTemplates has a single template for a type.
    WelcomeScreenFactory::Definitions distinct;
    std::set<std::string> keys;
    for (const Ref<WelcomeFactoryDefinition> &definition : definitions) {
        if (definition && keys.insert(definition->Type()).second)
            distinct.push_back(definition);
    }
    return std::make_unique<WelcomeScreenFactory>(factoryParent, distinct, factoryTemplates);
}

// --- Carousel layouts ---

int32_t WelcomeManager::MaxFeaturedBanners() const { return FindConfig<WelcomeConfig>()->MaxFeaturedBanners; }

// Logs an exception instead of passing it on to Initialize or to the sender of the configuration
// event. The lists then hold what was gathered before the exception, as the rebuild empties them
// first.
void WelcomeManager::UpdateFeaturedLayouts() {
    try {
        RebuildFeaturedLayouts();
    } catch (...) {
        CaughtExceptionLogger::Error<WelcomeManager>();
    }
}

// Works in two passes. The first walks from the configured root section and collects the
// carousel's layouts in order. The second goes through all configured layouts, whether or not a
// section names them, to find the tips and the event banners that groups can stand for.
void WelcomeManager::RebuildFeaturedLayouts() {
    const auto config = FindConfig<WelcomeConfig>();
    currentFeaturedLayouts.clear();
    currentFeaturedEventLayouts.clear();
    currentGameTipLayouts.clear();

    const auto find = [&](const std::string &id) { return id.empty() ? nullptr : config->FindLayout(id); };
    // Breadth first: a section's contents come after the section's neighbours.
    std::deque<WelcomeFeaturedLayout *> queue{find(config->FeaturedSectionLayoutId)};
    // With null in the set from the start, empty ids are skipped like layouts already seen. A
    // layout named by two sections appears once, at its first place, and sections that contain
    // each other do not keep the loop running.
    std::set<WelcomeFeaturedLayout *> visited{nullptr};
    for (; !queue.empty(); queue.pop_front()) {
        WelcomeFeaturedLayout *layout = queue.front();
        if (!visited.insert(layout).second)
            continue;
        const auto *section = dynamic_cast<const WelcomeFeaturedSectionDefinition *>(layout);
        if (!section) {
            currentFeaturedLayouts.emplace_back(layout);
            continue;
        }
        std::vector<WelcomeFeaturedLayout *> contents;
        for (const std::string &id : section->featuredLayoutIds)
            contents.push_back(find(id));
        // Priorities count only within one section. If the root holds a section of priority 1 and
        // a banner of priority 2, the banner still precedes the section's contents, even one of
        // priority 0.
        std::ranges::stable_sort(contents, WelcomeFeaturedLayoutPriorityComparer());
        queue.insert(queue.end(), contents.begin(), contents.end());
    }

    for (const auto &layout : config->FeaturedLayouts) {
        if (const auto tip = dynamic_cast<WelcomeFeaturedGameTipItemLayout *>(layout.get()))
            currentGameTipLayouts.emplace_back(tip);
        const auto event = dynamic_cast<WelcomeFeaturedEventItemLayout *>(layout.get());
        // The name is the key for GetFeaturedEventItemLayout, so it can lead to one banner only. A
        // second one ends the pass with an exception, which UpdateFeaturedLayouts logs.
        if (event && !currentFeaturedEventLayouts.emplace(event->eventModelType.name, event).second)
            throw DuplicateKeyError("Two banners of the welcome screen are for events of the class " +
                                    event->eventModelType.name);
    }
}

WelcomeFeaturedEventItemLayout *WelcomeManager::GetFeaturedEventItemLayout(std::string_view eventName) const {
    const auto found = currentFeaturedEventLayouts.find(eventName);
    return found == currentFeaturedEventLayouts.end() ? nullptr : found->second.Get();
}

// --- Events ---

static bool HasTileOnShow(IComponentHolder &model) {
    if (!model.GetComponent<WelcomeScreenEventConfig>())
        return false;
    // The tile's own component may have further conditions.
    const auto *tile = model.GetComponent<WelcomeEventComponent>();
    return tile ? tile->ShouldShow(model) : UITemplateComponent::IsOnShow(model);
}

bool WelcomeManager::HasActiveEvents() const {
    const auto isShown = [](IComponentHolder *model) { return HasTileOnShow(*model); };
    // Achievements are looked up only if no event has a tile to show.
    return std::ranges::any_of(ServiceRef<IEventModelManager>()->AllEvents(), isShown) ||
           std::ranges::any_of(FindAchievements<IAchievementModel>(), isShown);
}

void WelcomeManager::OnWelcomeScreenStart() {
    ShuffleGameTips();
    ResetEvents();
}

void WelcomeManager::ShuffleGameTips() {
    // Shuffles by sorting on random numbers: if tips A, B and C draw 700, 20 and 310, the order
    // becomes B, C, A. The numbers are drawn beforehand because a comparison that drew anew each
    // time would contradict itself during the sort.
    std::vector<std::pair<int32_t, Ref<WelcomeFeaturedGameTipItemLayout>>> drawn;
    for (const Ref<WelcomeFeaturedGameTipItemLayout> &tip : currentGameTipLayouts)
        drawn.emplace_back(random.NextInt(0, INT32_MAX), tip);
    std::ranges::stable_sort(drawn, {}, [](const auto &each) { return each.first; });
    // Writes over the list in place, which fits because drawn has one entry for each tip.
    std::ranges::transform(drawn, currentGameTipLayouts.begin(), [](const auto &each) { return each.second; });
}

// Lists the events, among them timed rewards. Of the trackedTimedRewards, only the one that ends first is listed.
void WelcomeManager::ResetEvents() {
    static constexpr std::string_view trackedTimedRewards[] = {UnlimitedRewardsType::UNLIMITED_LIVES,
                                                               UnlimitedRewardsType::DAILY_DOUBLE};
    currentEvents.clear();
    IEventModel *endsFirst = nullptr;
    for (IEventModel *event : ServiceRef<IEventModelManager>()->AllEvents()) {
        const bool isTimebox = dynamic_cast<AbstractTimeboxModel *>(event) != nullptr;
        // Only timeboxes are dropped for being inactive. Other events are listed in either state.
        if (isTimebox && !event->IsActive())
            continue;
        // A tracked reward is held back until all events have been seen. With 40 and then 15
        // minutes left, the second takes the first one's place; with equal times the earlier one
        // stays.
        if (!isTimebox || std::ranges::count(trackedTimedRewards, event->Id()) == 0)
            currentEvents.emplace_back(event);
        else if (!endsFirst || event->TimeLeft() < endsFirst->TimeLeft())
            endsFirst = event;
    }
    if (endsFirst)
        currentEvents.emplace_back(endsFirst);
    for (IAchievementModel *achievement : FindAchievements<IAchievementModel>())
        currentEvents.emplace_back(achievement);
    // Models that the comparer takes as equal keep the order of insertion: events, then the
    // tracked reward, then achievements. The comparer is given null for a model that has no
    // IPriority.
    std::ranges::stable_sort(currentEvents, PriorityComparer(), [](const Ref<IComponentHolder> &model) {
        return dynamic_cast<const IPriority *>(model.Get());
    });
}

void WelcomeManager::Describe(TypeDescription<WelcomeManager> type) {
    type.Interface<IWelcomeService>().Constructor<const Config &>().Mark(ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(WelcomeManager, "Tarrowby.WelcomeManager")

// --- The installer ---

class WelcomeManagerInstaller final : public ChosenServiceInstaller<IWelcomeService> {
public:
    static void Describe(TypeDescription<WelcomeManagerInstaller> type) {
        type.Base<ChosenServiceInstaller>()
            .Fields<&WelcomeManagerInstaller::eventDefinitions, &WelcomeManagerInstaller::featuredDefinitions>();
    }

private:
    void SetConfigurationObject() override {
        auto *config = Services().GetServiceConfigurationObject<IWelcomeService, WelcomeManager::Config>();
        if (!config)
            return;
        // Replaces what the list held, then appends the banners. Tiles thus come first, and
        // CreateWelcomeScreenFactory would prefer a tile's definition to a banner's of the same
        // type.
        config->definitions.assign(eventDefinitions.begin(), eventDefinitions.end());
        config->definitions.insert(config->definitions.end(), featuredDefinitions.begin(), featuredDefinitions.end());
    }

    std::vector<Ref<WelcomeEventFactoryDefinition>> eventDefinitions;
    std::vector<Ref<WelcomeFeaturedFactoryDefinition>> featuredDefinitions;
};
DESCRIBED_TYPE(WelcomeManagerInstaller, "Tarrowby.WelcomeManagerInstaller")

}
