#include "Game/Configuration/AcceleratorConfig.h"

namespace Tarrowby {

using namespace Norvex;

void AcceleratorConfig::ReduceTierScale::FromObject(const Value &value) {
    const ConfigReader reader(value);
    reader.Read("numMatch", numMatch).Read("accelerateScale", accelerateScale).Read("decelerateScale", decelerateScale);
    if (const Value *magnitude = reader.Find("magnitudeScale"))
        magnitudeScale = ConfigReader::To<double>(*magnitude);
    if (const Value *delay = reader.Find("decelerateStartDelay"))
        decelerateStartDelay = ConfigReader::To<uint32_t>(*delay);
}

void AcceleratorConfig::FromObject(const Value &value) {
    const ConfigReader reader(value);
    reader.Read("enable", acceleratorEnable)
        .Read("magnitudeScale", magnitudeScale)
        .Read("accelerateScale", accelerateScale)
        .Read("decelerateScale", decelerateScale)
        .Read("decelerateStartDelay", decelerateStartDelay)
        .Read("tierEnabled", tierEnabled);
    if (const Value *tiers = reader.Find("reduceTierScales"); tiers && tiers->IsList()) {
        for (const Value &tier : tiers->AsList())
            reduceTierScales.emplace_back().FromObject(tier);
    }
    reader.Read("stepEnabled", stepEnabled).Section("step").Read("numMatch", stepNumMatch);
}

}
