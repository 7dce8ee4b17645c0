#pragma once

#include "Game/Events/LoadingEvents.h"

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Asset.h"
#include "Hostside/Scene/Component.h"

namespace Norvex {
class TypedLogger;
}

namespace Tarrowby {

// Names a screen for each kind of loading that has its own.
class LoadingScreenConfig final : public DataAsset {
public:
    struct LoadingScreenEntry {
        LoadingType loadingType = LoadingType::Generic;
        // Called "template" in files.
        WeakReference screenTemplate;
        static void Describe(TypeDescription<LoadingScreenEntry> type);
    };

    // The template of the first entry for this type, or null.
    const WeakReference *GetTemplateForLoadingType(LoadingType loadingType) const;

    static void Describe(TypeDescription<LoadingScreenConfig> type);

private:
    std::vector<LoadingScreenEntry> customLoadingScreens;
};

// The base class of a live event's own loading screen. Once the event is known and active, OnEventModelResolved can
// give the screen the event's look. StandardEventModelLoadingScreen<T> returns the event's model as a T.
template <typename T = void>
class StandardEventModelLoadingScreen;

template <>
class StandardEventModelLoadingScreen<> : public Component {
public:
    // Chooses the event that the screen is for. By default, it is that of the IEventCanvasViewContext. Has no effect
    // once the model is found.
    void SetEventId(const std::string &eventId);

    static void Describe(TypeDescription<StandardEventModelLoadingScreen> type);

protected:
    void OnStart() override;
    void OnDisabled() override;
    virtual void OnEventModelResolved() {}
    virtual bool Fits(const Norvex::IEventModel &model) const = 0;
    Norvex::TypedLogger &TypedLogger() const;
    Norvex::IEventModel *ResolvedModel() const { return isInitialized ? FindModel(id) : nullptr; }

private:
    void InitializeEventModel();
    void HandleEventActivated(const std::string &newEventId);
    void PerformInitialization(const std::string &eventId);
    Norvex::IEventModel *FindModel(const std::string &eventId) const;

    std::string id;
    bool isInitialized = false;
};

template <typename T>
class StandardEventModelLoadingScreen : public StandardEventModelLoadingScreen<> {
public:
    // Null until the model is found.
    T *EventModel() const { return dynamic_cast<T *>(ResolvedModel()); }
    bool TryGetEventModel(T *&model) const { return (model = EventModel()) != nullptr; }

protected:
    bool Fits(const Norvex::IEventModel &model) const final { return dynamic_cast<const T *>(&model) != nullptr; }
};

}
