/*
 * Turns event models and banner layouts into items of the welcome screen. Both Create methods take
 * the same path: they find the definition by its type key, let it check the data, get an instance
 * with TakeItem and fill it with SetUp. A step that fails ends the path with null, so callers must
 * expect null from either. Wrong set-up is logged as an error, and refused data only as
 * information. The members of the event configuration and of the achievement definition are here
 * too, with the type descriptions.
 */
#include "Game/Welcome/WelcomeScreenFactory.h"

#include "Game/Achievements/IAchievementModel.h"
#include "Game/Welcome/WelcomeFeaturedEvent.h"
#include "Game/Welcome/WelcomeScreenEventConfig.h"

#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

using namespace Norvex;

// Returns nullptr_t, so that a caller can log and return null in one statement, whatever its
// pointer type. The default argument is evaluated where the function is called, so the entry names
// the failing place in Create or TakeItem and not this helper.
static std::nullptr_t FailToCreate(std::string_view why, CallSite site = std::source_location::current()) {
    Services::GetLogger<WelcomeScreenFactory>().Error({why, site});
    return nullptr;
}

// Data that fails the check of its definition is logged as Info, unlike the errors of
// FailToCreate, but ends in null just the same.
static std::nullptr_t RefuseData(std::string_view id, const DataAsset &definition) {
    Services::GetLogger<WelcomeScreenFactory>().Info("Validation failed for {0} in definition {1}", id,
                                                     definition.Name());
    return nullptr;
}

// Destroy only works at the end of the frame, so the object is hidden first.
static void Discard(SceneObject *instance) {
    instance->SetActive(false);
    Destroy(instance);
}

// Gets an instance of the definition's template and finds the item in it, which may sit on a child
// object. The name only serves the error message.
template <typename Item>
Item *WelcomeScreenFactory::TakeItem(const WelcomeFactoryDefinition &definition, std::string_view itemName) {
    SceneObject *instance = Take(definition.Type());
    if (!instance)
        return FailToCreate("There is no template for the type " + definition.Type());
    if (Item *item = instance->GetComponentInChildren<Item>(true))
        return item;
    // Without the item there is nothing that ReleaseToPool could take, so the instance is
    // destroyed.
    Discard(instance);
    return FailToCreate(Format("{0} does not contain a component of type {1}", definition.Template().GUID(), itemName));
}

// Fills the item and returns it, or null if Setup throws. The exception ends here, so that one bad
// item doesn't stop the rest of the screen from being built.
template <typename Item, typename Data>
Item *WelcomeScreenFactory::SetUp(Item &item, Data &data) {
    try {
        item.Setup(data);
        return &item;
    } catch (...) {
        CaughtExceptionLogger::Error<WelcomeScreenFactory>();
        // Forget has to come before the release, since an item in the pool may be handed out
        // again.
        item.Forget();
        ReleaseToPool(item);
        return nullptr;
    }
}

AbstractModelWelcomeItem *WelcomeScreenFactory::Create(IComponentHolder *const &model) {
    if (!model)
        return FailToCreate("Cannot create object from null: IComponentHolder");
    const auto *config = model->GetComponent<WelcomeScreenEventConfig>();
    if (!config)
        return nullptr;
    if (config->tileType.empty())
        return FailToCreate(Format("Cannot create WelcomeScreenEventConfig \"{0}\" with empty type", config->Name()));
    auto *definition = LookupDefinition(config->tileType);
    if (!definition)
        return FailToCreate("There is no template definition for the type " + config->tileType);
    // A model can be an event and an achievement at once, and then counts as an achievement: it
    // must be on show, and the definition's check is skipped. A plain event skips IsOnShow and
    // goes through IsDataValid. A model that is neither passes without a check.
    const bool isAchievement = dynamic_cast<IAchievementModel *>(model) != nullptr;
    if (isAchievement && !UITemplateComponent::IsOnShow(*model))
        return nullptr;
    IEventModel *event = dynamic_cast<IEventModel *>(model);
    if (event && !isAchievement && !definition->IsDataValid(event))
        return RefuseData(event->Id(), *definition);

    // An event's tile is discarded if its template may be shown only once, and already is.
    auto *item = TakeItem<AbstractModelWelcomeItem>(*definition, "WelcomeEventItem");
    // The cast gives null for a missing item as well as for an item of another class, so both skip
    // this block. The return at the end then tells them apart.
    if (const auto eventItem = dynamic_cast<WelcomeEventItem *>(item);
        eventItem && !eventItem->IsInitialized() && eventItem->CheckForDuplicates(*definition)) {
        Discard(item->ContentRoot());
        return nullptr;
    }
    return item ? SetUp(*item, *model) : nullptr;
}

WelcomeFeaturedItem *WelcomeScreenFactory::Create(WelcomeFeaturedItemLayout *layout, IComponentHolder *model) {
    if (!layout)
        return FailToCreate("Cannot create object from null WelcomeFeaturedItemLayout");
    if (layout->featuredType.empty())
        return FailToCreate(
            Format("Cannot create WelcomeFeaturedItemLayout \"{0}\" with empty type", layout->featuredLayoutId));
    auto *definition = LookupDefinition<WelcomeFeaturedFactoryDefinition>(layout->featuredType);
    if (!definition)
        return FailToCreate("There is no template definition for the type " + layout->featuredType);
    if (!definition->IsDataValid(layout))
        return RefuseData(layout->featuredLayoutId, *definition);
    auto *item = TakeItem<WelcomeFeaturedItem>(*definition, "WelcomeFeaturedItem");
    // The model has to be set before SetUp, which fills the banner. Banners of other classes fail
    // the cast, and the model is ignored.
    if (auto *banner = dynamic_cast<WelcomeFeaturedEvent *>(item); banner && model)
        banner->SetEventModel(model);
    return item ? SetUp(*item, *layout) : nullptr;
}

void WelcomeScreenFactory::ReleaseToPool(IPooledObject &pooled) {
    PooledFactory::ReleaseToPool(pooled);
    // Moves the object back to where its section looks for it, since the carousel has moved it away.
    if (poolParent)
        pooled.ContentRoot()->GetTransform()->SetParent(poolParent.Get(), false);
}

// The cast gives null for a null model and for a model of the wrong class. Only the second is an
// error and throws; a null model is passed on, and the overload for achievements decides about it.
bool WelcomeAchievementFactoryDefinition::IsDataValid(IComponentHolder *const &model) {
    auto *achievement = dynamic_cast<IAchievementModel *>(model);
    if (model && !achievement)
        throw CastError(Type::OfObject(*model).FullName() + " is no achievement");
    return IsDataValid(achievement);
}

// An empty key gives an empty title without asking the translation service.
std::string WelcomeScreenEventConfig::GetTranslatedTitle() const {
    return tileTitleKey.empty() ? "" : Services::Translation()->Translate(tileTitleKey);
}

void WelcomeScreenEventConfig::Describe(TypeDescription<WelcomeScreenEventConfig> type) {
    type.Base<DataAsset>()
        .Fields<&WelcomeScreenEventConfig::tileType, &WelcomeScreenEventConfig::tileTitleKey,
                &WelcomeScreenEventConfig::eventBackgroundImageKey, &WelcomeScreenEventConfig::eventBannerImage>();
}
// This definition and the two below describe no fields of their own, only their base class.
void WelcomeEventFactoryDefinition::Describe(TypeDescription<WelcomeEventFactoryDefinition> type) {
    type.Base<AbstractWelcomeFactoryDefinition>();
}
void WelcomeFeaturedFactoryDefinition::Describe(TypeDescription<WelcomeFeaturedFactoryDefinition> type) {
    type.Base<AbstractWelcomeFactoryDefinition>();
}
void WelcomeAchievementFactoryDefinition::Describe(TypeDescription<WelcomeAchievementFactoryDefinition> type) {
    type.Base<AbstractWelcomeFactoryDefinition>();
}
DESCRIBED_TYPE(WelcomeScreenEventConfig, "Tarrowby.WelcomeScreenEventConfig")
DESCRIBED_TYPE(WelcomeEventFactoryDefinition, "Tarrowby.WelcomeEventFactoryDefinition")
DESCRIBED_TYPE(WelcomeFeaturedFactoryDefinition, "Tarrowby.WelcomeFeaturedFactoryDefinition")
DESCRIBED_TYPE(WelcomeAchievementFactoryDefinition, "Tarrowby.WelcomeAchievementFactoryDefinition")
DESCRIBED_TYPE(WelcomeScreenFactory, "Tarrowby.WelcomeScreenFactory")

}
