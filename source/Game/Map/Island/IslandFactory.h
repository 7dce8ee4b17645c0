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

// The template of the level buttons, with a second one for their other look, which the configuration may try out.
class IslandLevelButtonABTestDefinition final : public IslandObjectFactoryDefinition {
public:
    const WeakReference &Template() const override;

    static void Describe(TypeDescription<IslandLevelButtonABTestDefinition> type);

private:
    WeakReference templateB;
};

// Makes what stands on an island from its records, and keeps what is given back for the next page.
class IslandFactory final
    : public Norvex::PooledFactory<IslandObject, IslandObject::Data, int32_t, IslandObjectFactoryDefinition> {
public:
    using PooledFactory::PooledFactory;

    // Null if the object can't be made, which is logged as an error.
    IslandObject *Create(const IslandObject::Data &data) override;
};

}
