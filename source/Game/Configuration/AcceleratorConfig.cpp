/*
 * Fills the accelerator's settings from a configuration value, key by key. Some keys differ from
 * their fields: "enable" sets acceleratorEnable.
 */
#include "Game/Configuration/AcceleratorConfig.h"

namespace Tarrowby {

using namespace Norvex;

void AcceleratorConfig::ReduceTierScale::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("numMatch", numMatch)
        .Read("accelerateScale", accelerateScale)
        .Read("decelerateScale", decelerateScale)
        .Read("magnitudeScale", magnitudeScale)
        .Read("decelerateStartDelay", decelerateStartDelay);
}

// The section must stay last: reads that follow it look inside "step", where "numMatch" means the
// matches per step, not those of a tier.
void AcceleratorConfig::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("enable", acceleratorEnable)
        .Read("magnitudeScale", magnitudeScale)
        .Read("accelerateScale", accelerateScale)
        .Read("decelerateScale", decelerateScale)
        .Read("decelerateStartDelay", decelerateStartDelay)
        .Read("tierEnabled", tierEnabled)
        .Read("reduceTierScales", reduceTierScales)
        .Read("stepEnabled", stepEnabled)
        .Section("step")
        .Read("numMatch", stepNumMatch);
}

}
