/*
 * Finds airships by key and creates copies of their models under a parent. Initialize turns the
 * designers' list into a dictionary, and lookups find nothing until it has run. InstantiateAirship
 * asks GetAirshipTemplate for a prototype, which comes from the definition's Template, from a
 * load, or from the default airship. A callback can therefore run within the call itself or later,
 * and callers must cope with both.
 */
#pragma once

#include "Game/Airships/IAirshipService.h"
#include "Game/Map/Objects/AirshipBehaviour.h"
#include "Game/Player/Records/Collections.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

template <typename Definition>
class IAirshipFactory {
public:
    using Instantiated = IAirshipService::Instantiated;

    virtual ~IAirshipFactory() = default;
    // In the order of the designers' list, including duplicates.
    virtual std::vector<std::string> AllAirshipKeys() const = 0;
    virtual const std::vector<Ref<Definition>> &AllAirshipDefinitions() const = 0;
    virtual void InstantiateAirship(const std::string &key, Instantiated callback, Transform &parent) = 0;
    // Whether there is an airship with exactly this key; the default one doesn't stand in.
    virtual bool HasAirshipDefinition(const std::string &key) const = 0;
    // For an unknown key, logs an error and returns the default airship, or null if there is none.
    virtual Definition *FindAirshipDefinition(const std::string &key) const = 0;
    virtual const WeakReference &GetAirShipWeakReference(const Definition &definition) const = 0;
};

// The designers' list of airships. Each model is loaded once; where that fails, the default one is shown.
template <typename Definition>
class AirshipFactory : public DataAsset, public IAirshipFactory<Definition> {
public:
    using Instantiated = IAirshipService::Instantiated;
    using TemplateCallback = Delegate<void(SceneObject *prototype)>;

    std::vector<std::string> AllAirshipKeys() const override {
        // Reads the list, not the dictionary, so the keys of airships that Initialize has turned
        // down are here too.
        std::vector<std::string> keys;
        for (const Ref<Definition> &definition : m_AirshipDefinitions)
            keys.push_back(definition->AirshipKey());
        return keys;
    }
    const std::vector<Ref<Definition>> &AllAirshipDefinitions() const override { return m_AirshipDefinitions; }

    // Called before the first use. Of several airships with one key the first counts, and the others are logged.
    virtual void Initialize() {
        // Without this, a second call would report every airship as a duplicate of itself.
        airshipDefinitionsDictionary.clear();
        for (const Ref<Definition> &definition : m_AirshipDefinitions) {
            // The try block is inside the loop, so one bad airship is logged and the rest are
            // still added.
            try {
                Add(definition);
            } catch (...) {
                Norvex::CaughtExceptionLogger::Error(std::current_exception(), Type::OfObject(*this));
            }
        }
    }

    bool HasAirshipDefinition(const std::string &key) const override {
        // Logs nothing, unlike FindAirshipDefinition, so it suits a mere question.
        return airshipDefinitionsDictionary.contains(key);
    }
    Definition *FindAirshipDefinition(const std::string &key) const override {
        if (Definition *known = Lookup(key))
            return known;
        Norvex::Services::GetLogger(Type::OfObject(*this)).Error("Airship key \"{0}\" not found", key);
        // A plain lookup rather than a call to itself, which would never end if the default
        // airship were missing.
        return Lookup(DefaultKey());
    }
    const WeakReference &GetAirShipWeakReference(const Definition &definition) const override {
        return definition.AirshipTemplateWeakReference();
    }

    void GetAirshipTemplate(const std::string &key, const TemplateCallback &callback) {
        Definition *definition = FindAirshipDefinition(key);
        // Null means that the default airship is missing as well. The call then passes null to the
        // callback, so the caller still gets an answer.
        if (!definition)
            return GetDefaultTemplate(callback);
        // Template keeps the loaded model, so later requests are answered at once.
        if (definition->Template)
            return callback(definition->Template.Get());
        const auto onLoaded = [this, loaded = Ref<Definition>(definition), callback](const Ref<SceneObject> &model) {
            // Template stays null after a failed load, so the next request for this airship tries
            // again.
            if (!model)
                return GetDefaultTemplate(callback);
            loaded->Template = model;
            callback(model.Get());
        };
        LoadTemplate(*definition)->WithValue({this, onLoaded});
    }
    void InstantiateAirship(const std::string &key, Instantiated callback, Transform &parent) override {
        // The parent is held by reference until the load ends, and it is also the object that the
        // delegate is made with.
        const auto create = [this, key, callback, &parent](SceneObject *prototype) {
            // Neither the airship nor the default one has a model. Nothing is created, and the
            // caller's callback is not called.
            if (!prototype)
                return;
            SceneObject *instance = Instantiate(prototype, &parent);
            if (auto *behaviour = instance->GetComponent<AirshipBehaviour>())
                behaviour->AirshipDefinition = FindAirshipDefinition(key);
            callback(key, *instance);
        };
        GetAirshipTemplate(key, {&parent, create});
    }

    static void Describe(TypeDescription<AirshipFactory> type) {
        type.template Base<DataAsset>()
            .template Interface<IAirshipFactory<Definition>>()
            .template Field<&AirshipFactory::m_AirshipDefinitions>("m_AirshipDefinitions");
    }

protected:
    virtual Norvex::AssetService::Loaded<SceneObject> LoadTemplate(const Definition &definition) {
        return Norvex::Services::Asset()->Load<SceneObject>(GetAirShipWeakReference(definition));
    }

private:
    static std::string DefaultKey() { return std::string(UnlockedAirships::DEFAULT_AIRSHIP); }

    void Add(const Ref<Definition> &definition) {
        const std::string &key = definition->AirshipKey();
        if (key.empty())
            throw ArgumentError("An airship has no key");
        // An existing entry is left alone: if two airships have the key "a", the first stays and
        // the second ends up here. Initialize catches the error.
        if (!airshipDefinitionsDictionary.try_emplace(key, definition).second)
            throw DuplicateKeyError("Two airships have the key " + key);
    }
    Definition *Lookup(const std::string &key) const {
        const auto found = airshipDefinitionsDictionary.find(key);
        return found == airshipDefinitionsDictionary.end() ? nullptr : found->second.Get();
    }
    // The last resort. It doesn't fall back any further, so a failure here can't go round in
    // circles.
    void GetDefaultTemplate(const TemplateCallback &callback) {
        Definition *standard = FindAirshipDefinition(DefaultKey());
        // Answers at once if the default airship is missing, with null, or if its model is already
        // loaded.
        if (!standard || standard->Template)
            return callback(standard ? standard->Template.Get() : nullptr);
        const auto onLoaded = [loaded = Ref<Definition>(standard), callback](const Ref<SceneObject> &model) {
            // The model may be null. It is passed on as it is, and a later request loads again.
            loaded->Template = model;
            callback(model.Get());
        };
        LoadTemplate(*standard)->WithValue({this, onLoaded});
    }

    std::vector<Ref<Definition>> m_AirshipDefinitions;
    // Maps a key to the first airship in the list that has it.
    std::map<std::string, Ref<Definition>> airshipDefinitionsDictionary;
};

// The concrete kind of factory, which the installer holds and which AirshipService casts to.
class WendalAirshipFactory final : public AirshipFactory<WendalAirshipDefinition> {
public:
    static void Describe(TypeDescription<WendalAirshipFactory> type);
};

}
