#pragma once

#include "Game/EventKit/Gem/BaseGemModel.h"

#include "Engine/LiveEvents/EventModelManager.h"
#include "Engine/Utilities/Validators.h"

#include <set>

namespace Tarrowby {

// A rule of designers for which user events get a model. It is checked after all other rules.
class GemUserEventScriptableDataValidator : public Norvex::DataAssetValidator<IGemModel::UserEvent> {
public:
    static void Describe(TypeDescription<GemUserEventScriptableDataValidator> type);
};

// A model that is copied for user events whose "className" is the name of the model's class.
struct GemModelTemplate {
    Ref<BaseGemModel> modelTemplate;
    // May be null.
    Ref<GemUserEventScriptableDataValidator> gemUserEventValidator;
    // If true, the game itself sets the user event to the state Rewarded. Otherwise the live-event client does, as soon
    // as all rewards are claimed.
    bool ManualRewarded = false;
    // Whether the player may have several of these user events at once.
    bool allowMultipleInstances = false;

    static void Describe(TypeDescription<GemModelTemplate> type);
};

// The models by the uuids of their user events, in the order in which they came.
class GemModelInstances {
public:
    using ModelMap = Norvex::IModelManager::ModelMap;

    // The uuid must be new.
    void AddModel(const std::string &uuid, std::shared_ptr<BaseGemModel> model);
    void Remove(std::string_view uuid);

    std::vector<std::string> Keys() const;
    const ModelMap &Models() const { return models; }
    const std::vector<IGemModel *> &TypedModels() const { return typedModels; }

    bool ContainsKey(std::string_view uuid) const { return TryGetValue(uuid) != nullptr; }
    // Null for an unknown uuid.
    Norvex::IComponentHolder *TryGetValue(std::string_view uuid) const;
    // These throw a MissingKeyError for an unknown uuid.
    Norvex::IComponentHolder &Get(std::string_view uuid) const;
    IGemModel &GetModel(std::string_view uuid) const;

    // The first model of exactly this class, or null. The function below returns all of them.
    IGemModel *TryGetModelByType(const Type &type) const;
    template <std::derived_from<IGemModel> T>
    std::vector<T *> GetAllModelsByType() const {
        std::vector<T *> found;
        for (IGemModel *model : typedModels)
            if (&Type::OfObject(*model) == &Type::Of<T>())
                found.push_back(dynamic_cast<T *>(model));
        return found;
    }

private:
    size_t IndexOf(std::string_view uuid) const;

    ModelMap models;
    std::vector<IGemModel *> typedModels;
};

// Makes and keeps the models of the player's user events. The GemModelInstanceManager decides when.
class TBGemModelManager final : public Norvex::AbstractModelManager, public IGemModelManager, public Target {
public:
    using UserEvent = IGemModel::UserEvent;
    struct Config {
        std::vector<GemModelTemplate> GemTemplates;
        // Templates that the manager has yet to load. Until then, their events have no models.
        std::vector<WeakReference> WeakGemModels;
    };

    explicit TBGemModelManager(const Config &config);

    const ModelMap &Models() const override { return gemModelInstances.Models(); }
    // These return null, mostly with a line in the log, if there is no such model or it can't be made.
    IGemModel *TryCreateModelInstance(const UserEvent &event);
    IGemModel *TryGetModelByGemEvent(const UserEvent &event) const;
    // The first model of exactly this class, or null.
    IGemModel *TryGetModelByType(const Type &type) const { return gemModelInstances.TryGetModelByType(type); }
    template <std::derived_from<IGemModel> T>
    std::vector<T *> GetAllModelsByType() const {
        return gemModelInstances.GetAllModelsByType<T>();
    }
    std::vector<IGemModel *> GetModelInstancesInStates(const std::vector<GemUserEventState> &states) const;

    void RemoveModelInstances(const std::vector<UserEvent> &eventsToKeep = {});

    static void Describe(TypeDescription<TBGemModelManager> type);

private:
    void AddTemplate(const GemModelTemplate &gemTemplate);
    void OnWeakModelLoaded(const WeakReference &reference, const Ref<BaseGemModel> &model);
    const GemModelTemplate *FindTemplate(const std::string &className) const;
    bool CanCreateInstance(const UserEvent &event) const;

    std::set<std::string> weakRefModelsLoading;
    std::map<std::string, GemModelTemplate, std::less<>> gemInstanceTemplateByClassName;
    GemModelInstances gemModelInstances;
};

// Finds the models of all events. Those of user events come last.
class EventModelManagerWithGem final : public Norvex::EventModelManager {
public:
    EventModelManagerWithGem();
    static void Describe(TypeDescription<EventModelManagerWithGem> type);
};

}
