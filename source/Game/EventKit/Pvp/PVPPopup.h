#pragma once

#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/EventKit/Pvp/PVPComponents.h"
#include "Game/EventKit/Pvp/PVPPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The base of the popups of competitions, by the class of the model.
template <std::derived_from<Norvex::IEventModel> TModel, std::derived_from<EventPopupConfig> TConfig = PVPPopupConfig>
class PVPPopup : public BaseEventPopup<TConfig> {
public:
    void OnShowComplete() override {
        BaseEventPopup<TConfig>::OnShowComplete();
        if (pvpComponentDriver)
            pvpComponentDriver->OnShowCompleteFromPopup();
    }
    void OnHideComplete() override {
        pvpModel = nullptr;
        if (pvpComponentDriver)
            pvpComponentDriver->OnHideCompleteFromPopup();
        BaseEventPopup<TConfig>::OnHideComplete();
    }

    static void Describe(TypeDescription<PVPPopup> type) {
        type.template Base<BaseEventPopup<TConfig>>().template Field<&PVPPopup::pvpComponentDriver>(
            "pvpComponentDriver");
    }

protected:
    // Before and after the parts get the model.
    virtual void PreComponentSetup() {}
    virtual void PostComponentSetup() {}

    void Initialize() override {
        Norvex::IEventModel *const model = this->Model();
        pvpModel = dynamic_cast<TModel *>(model);
        if (!pvpModel)
            throw CastError(this->Name() + " shows a " + Type::Of<TModel>().FullName());
        PreComponentSetup();
        if (pvpComponentDriver)
            pvpComponentDriver->SetupComponents(model);
        PostComponentSetup();
    }

    // From the setup until it has closed.
    TModel *PvpModel() const { return pvpModel.Get(); }
    PVPComponentDriver *Driver() const { return pvpComponentDriver.Get(); }

private:
    Ref<PVPComponentDriver> pvpComponentDriver;
    Ref<TModel> pvpModel;
};

}
