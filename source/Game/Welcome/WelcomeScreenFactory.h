#pragma once

#include "Game/Welcome/WelcomeEventItem.h"
#include "Game/Welcome/WelcomeFactoryDefinitions.h"
#include "Game/Welcome/WelcomeItems.h"

namespace Tarrowby {

// Makes the tiles and banners of the welcome screen from loaded templates, and pools those that are given back. Errors
// are logged, and the screen goes without that item.
class WelcomeScreenFactory final : public Norvex::PooledFactory<AbstractModelWelcomeItem, Norvex::IComponentHolder *,
                                                                std::string, WelcomeEventFactoryDefinition> {
public:
    using Definitions = std::vector<Ref<WelcomeFactoryDefinition>>;

    WelcomeScreenFactory(Transform *poolParent, const Definitions &definitions, Templates templates)
        : PooledFactory(poolParent, definitions, std::move(templates)), poolParent(poolParent) {}

    // The tile of a model. Null without an error if the model has no WelcomeScreenEventConfig or nothing to show.
    AbstractModelWelcomeItem *Create(Norvex::IComponentHolder *const &model) override;
    // Creates a banner. Only an event's banner uses the model; if that is null, the banner looks for one itself.
    WelcomeFeaturedItem *Create(WelcomeFeaturedItemLayout *layout, Norvex::IComponentHolder *model = nullptr);
    using PooledFactory::AllocateFromPool;
    WelcomeFeaturedItem *AllocateFromPool(WelcomeFeaturedItemLayout *layout) { return Create(layout); }
    void ReleaseToPool(Norvex::IPooledObject &pooled) override;

    static void Describe(TypeDescription<WelcomeScreenFactory>) {}

private:
    template <typename Item>
    Item *TakeItem(const WelcomeFactoryDefinition &definition, std::string_view itemName);
    template <typename Item, typename Data>
    Item *SetUp(Item &item, Data &data);

    Ref<Transform> poolParent;
};

}
