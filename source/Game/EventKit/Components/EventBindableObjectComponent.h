#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Game/UI/Binding/ModelBindableObjectManager.h"

namespace Tarrowby {

// A component of an event's model that says which template the event shows in which slot, as long as it is active.
class EventBindableObjectComponent : public DataAsset,
                                     public Norvex::IEventModelHolder,
                                     public IModelBindableObjectSupplier {
public:
    ~EventBindableObjectComponent() override;

    struct EventBindableObjectData {
        WeakReference ObjectWeakRef;
        std::vector<BindableObjectLocation> Locations;

        static void Describe(TypeDescription<EventBindableObjectData> type);
    };

    Norvex::IEventModel *EventModel() const override { return eventModel; }
    void SetEventModel(Norvex::IEventModel *model) override { eventModel = model; }

    std::string Id() const override { return eventModel ? eventModel->Id() : ""; }
    std::optional<WeakReference> TryGetModelBindableObjectWeakRef(const ModelBindableObjectManager &manager) override;

    static void Describe(TypeDescription<EventBindableObjectComponent> type);

protected:
    virtual bool ShouldProvideAssetForManager(const ModelBindableObjectManager &manager) const;

    // Null unless the event is active and a T.
    template <typename T>
    T *ActiveModel() const {
        return eventModel && eventModel->IsActive() ? dynamic_cast<T *>(eventModel) : nullptr;
    }
    // Whether this is the manager of the out-of-moves popup's banner, and the popup is offering more moves.
    static bool IsBannerOfOffer(const ModelBindableObjectManager &manager);

private:
    // If several entries name the same location, the last one counts.
    std::vector<EventBindableObjectData> objectData;
    Norvex::IEventModel *eventModel = nullptr;
};

}
