/*
 * Holds the common part of an adapter's request: Execute stores the state of one request and
 * starts it, and ParseResponse keeps the answer. The installer files the listed adapters by class
 * and sets them as the configuration object of the IDTSWrapper service, whose constructor takes
 * it.
 */
#include "Game/Tuning/Dts/DTSWrapper.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void AbstractDTSAdapter::Execute(const std::string &identifier, const Callback &callback) {
    // A refused request is still answered: the callback is called at once with an empty Value, and
    // the state of an earlier request stays untouched.
    if (!CanExecute(identifier))
        return callback(Value());
    // An adapter has room for one request, so a second Execute replaces the callback and
    // identifier of the first. Process() comes last because all of this state must be set by then.
    isResponseValid = false;
    externalCallback = callback;
    currentIdentifier = identifier;
    PopulateDTSDefaultValues();
    Process();
}

void AbstractDTSAdapter::ParseResponse(const Dictionary &response) {
    isResponseValid = true;
    parsedResponse = response;
}

void AbstractDTSAdapter::Describe(TypeDescription<AbstractDTSAdapter> type) { type.Base<DataAsset>().Abstract(); }
DESCRIBED_TYPE(AbstractDTSAdapter, "Tarrowby.AbstractDTSAdapter")

DTSWrapper::DTSWrapper(const Config &config) : config(config) {
    Services::Blockade()->WhenNotBlocked(BlockadeType::AppInitialized, Delegate(this, &DTSWrapper::Initialize));
}

AbstractDTSAdapter *DTSWrapper::GetAdapter(const Type &) {
    Initialize();
    return nullptr;
}

void DTSWrapper::Describe(TypeDescription<DTSWrapper> type) {
    type.Interface<IDTSWrapper>().Constructor<const Config &>().Mark(ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(DTSWrapper, "Tarrowby.DTSWrapper")

class DTSWrapperInstaller final : public AbstractServiceInstaller<IDTSWrapper, DTSWrapper> {
public:
    static void Describe(TypeDescription<DTSWrapperInstaller> type) {
        type.Base<AbstractServiceInstaller>().Fields<&DTSWrapperInstaller::adapters>();
    }

protected:
    void SetConfigurationObject() override {
        const auto config = std::make_shared<DTSWrapper::Config>();
        for (const Ref<AbstractDTSAdapter> &adapter : adapters) {
            // The key is the class of the object itself, so two adapters of one class can't both
            // be kept. Null entries are skipped.
            if (adapter && !config->Adapters.emplace(&Type::OfObject(*adapter), adapter).second)
                throw DuplicateKeyError("Two tuning adapters are of one class: " + adapter->Name());
        }
        Services().SetServiceConfigurationObject<IDTSWrapper>(config);
    }

private:
    std::vector<Ref<AbstractDTSAdapter>> adapters;
};
DESCRIBED_TYPE(DTSWrapperInstaller, "Tarrowby.DTSWrapperInstaller")

}
