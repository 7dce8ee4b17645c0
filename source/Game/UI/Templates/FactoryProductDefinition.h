#pragma once

#include "Engine/Assets/SceneObjectDefinition.h"
#include "Engine/Utilities/Validators.h"
#include "Foundation/Describe.h"

#include <algorithm>

// Assets in which designers set the template of a factory's product, and when it is used.
namespace Tarrowby {

class ILoadableItem {
public:
    virtual ~ILoadableItem() = default;
    virtual bool ShouldLoad() = 0;
};

template <typename Key>
class ScriptableTemplateDefinition : public DataAsset,
                                     public Norvex::ISceneObjectDefinition<Key>,
                                     public ILoadableItem {
public:
    const WeakReference &Template() const override { return objectTemplate; }
    bool ShouldLoad() override { return true; }

    static void Describe(TypeDescription<ScriptableTemplateDefinition> type) {
        type.template Base<DataAsset>().template Field<&ScriptableTemplateDefinition::objectTemplate>("template");
    }

private:
    WeakReference objectTemplate;
};

// A template that is only loaded if all its load validators agree.
class ValidatedTemplateDefinition : public ScriptableTemplateDefinition<std::string> {
public:
    bool ShouldLoad() override;

    static void Describe(TypeDescription<ValidatedTemplateDefinition> type);

private:
    std::vector<Ref<Norvex::AssetValidator>> loadValidators;
};

// A template with validators: a factory uses it for data that they all accept. A null validator accepts nothing.
template <typename Data, typename Validator = void>
class FactoryProductDefinition : public ValidatedTemplateDefinition, public Norvex::IDataValidator<Data> {
public:
    bool IsDataValid(const Data &data) override {
        return std::ranges::all_of(dataValidators,
                                   [&](const Ref<Validator> &each) { return each && each->IsDataValid(data); });
    }

    static void Describe(TypeDescription<FactoryProductDefinition> type) {
        type.template Base<ValidatedTemplateDefinition>().template Field<&FactoryProductDefinition::dataValidators>(
            "dataValidators");
    }

private:
    std::vector<Ref<Validator>> dataValidators;
};

// The variant whose validators may be of different classes. A validator that can't judge Data is only asked whether it
// IsValid().
template <typename Data>
class FactoryProductDefinition<Data, void> : public ValidatedTemplateDefinition, public Norvex::IDataValidator<Data> {
public:
    bool IsDataValid(const Data &data) override {
        return std::ranges::all_of(validators, [&](const Ref<Norvex::AssetValidator> &each) {
            auto *judge = dynamic_cast<Norvex::IDataValidator<Data> *>(each.Get());
            return judge ? judge->IsDataValid(data) : each && each->IsValid();
        });
    }

    static void Describe(TypeDescription<FactoryProductDefinition> type) {
        type.template Base<ValidatedTemplateDefinition>().template Field<&FactoryProductDefinition::validators>(
            "validators");
    }

private:
    std::vector<Ref<Norvex::AssetValidator>> validators;
};

}
