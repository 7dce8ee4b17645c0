/*
 * Ties a competition popup to its optional component driver. Initialize casts the popup's model to
 * TModel and hands it to the driver between the two setup hooks; showing and hiding are then
 * passed on to the driver as well as to the base.
 */
#pragma once

#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/EventKit/Pvp/PVPComponents.h"
#include "Game/EventKit/Pvp/PVPPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The base of popups for competitions whose model is a TModel.
template <std::derived_from<Norvex::IEventModel> TModel, std::derived_from<EventPopupConfig> TConfig = PVPPopupConfig>
class PVPPopup : public BaseEventPopup<TConfig> {
public:
    void OnShowComplete() override {
        BaseEventPopup<TConfig>::OnShowComplete();
        if (pvpComponentDriver)
            pvpComponentDriver->OnShowCompleteFromPopup();
    }
    // Drops the model first, so PvpModel() is already null while the driver and the base handle
    // the hiding.
    void OnHideComplete() override {
        pvpModel = nullptr;
        if (pvpComponentDriver)
            pvpComponentDriver->OnHideCompleteFromPopup();
        BaseEventPopup<TConfig>::OnHideComplete();
    }

    static void Describe(TypeDescription<PVPPopup> type) {
        // The "template" keywords are needed because the type depends on the class's parameters.
        type.template Base<BaseEventPopup<TConfig>>().template Field<&PVPPopup::pvpComponentDriver>(
            "pvpComponentDriver");
    }

protected:
    // Called before the components get the model; PostComponentSetup is called after that.
    virtual void PreComponentSetup() {}
    virtual void PostComponentSetup() {}

    void Initialize() override {
        Norvex::IEventModel *const model = this->Model();
        pvpModel = dynamic_cast<TModel *>(model);
        // A missing model fails the cast just as one of another class does, so neither the hooks
        // nor the driver run without a TModel.
        if (!pvpModel)
            throw CastError(this->Name() + " shows a " + Type::Of<TModel>().FullName());
        PreComponentSetup();
        if (pvpComponentDriver)
            pvpComponentDriver->SetupComponents(model);
        PostComponentSetup();
    }

    // Null before the setup, and once the popup has closed.
    TModel *PvpModel() const { return pvpModel.Get(); }
    PVPComponentDriver *Driver() const { return pvpComponentDriver.Get(); }

private:
    Ref<PVPComponentDriver> pvpComponentDriver;
    Ref<TModel> pvpModel;
};

}
