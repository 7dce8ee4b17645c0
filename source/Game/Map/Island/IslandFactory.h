#pragma once

#include "Game/Map/Objects/IslandObject.h"
#include "Game/UI/Templates/FactoryProductDefinition.h"

namespace Tarrowby {

// The template of one IslandObjectType.
class IslandObjectFactoryDefinition : public ScriptableTemplateDefinition<int32_t> {
public:
    int32_t Type() const override { return templateType; }

    static void Describe(TypeDescription<IslandObjectFactoryDefinition> type);

private:
    int32_t templateType = 0;
};

// The template of the level buttons, or templateB while the configuration sets levelButtonABTest.
class IslandLevelButtonABTestDefinition final : public IslandObjectFactoryDefinition {
public:
    const WeakReference &Template() const override;

    static void Describe(TypeDescription<IslandLevelButtonABTestDefinition> type);

private:
    WeakReference templateB;
};

// Makes the objects on a page of the map from their data, and reuses them for other pages.
class IslandFactory final
    : public Norvex::PooledFactory<IslandObject, IslandObject::Data, int32_t, IslandObjectFactoryDefinition> {
public:
    using PooledFactory::PooledFactory;

    // Null if the object can't be made, which is logged as an error.
    IslandObject *Create(const IslandObject::Data &data) override;
};

}
