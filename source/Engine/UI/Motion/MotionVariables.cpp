#include "Engine/UI/Motion/MotionVariables.h"

#include "Foundation/Describe.h"

namespace Norvex {

void FloatVariable::Describe(TypeDescription<FloatVariable> type) {
    type.Base<DataAsset>().Field<&FloatVariable::value>("value");
}
void FloatReference::Describe(TypeDescription<FloatReference> type) {
    type.Field<&FloatReference::useConstant>("useConstant")
        .Field<&FloatReference::constantValue>("constantValue")
        .Field<&FloatReference::variable>("variable");
}
void CurveVariable::Describe(TypeDescription<CurveVariable> type) {
    type.Base<DataAsset>().Field<&CurveVariable::curve>("curve");
}
void MaterialVariable::Describe(TypeDescription<MaterialVariable> type) {
    type.Base<DataAsset>()
        .Field<&MaterialVariable::sourceMaterial>("sourceMaterial")
        .Field<&MaterialVariable::startValue>("startValue")
        .Field<&MaterialVariable::matParam>("matParam")
        .Field<&MaterialVariable::instanceMaterial>("instanceMaterial");
}
void MotionCurves::Describe(TypeDescription<MotionCurves> type) {
    type.Base<DataAsset>()
        .Field<&MotionCurves::posXCurve>("posXCurve")
        .Field<&MotionCurves::posYCurve>("posYCurve")
        .Field<&MotionCurves::rotationCurve>("rotationCurve")
        .Field<&MotionCurves::scaleCurve>("scaleCurve")
        .Field<&MotionCurves::materialCurve>("materialCurve")
        .Field<&MotionCurves::particleCurve>("particleCurve");
}

DESCRIBED_TYPE(FloatVariable, "Norvex.FloatVariable")
DESCRIBED_TYPE(CurveVariable, "Norvex.CurveVariable")
DESCRIBED_TYPE(MaterialVariable, "Norvex.MaterialVariable")
DESCRIBED_TYPE(MotionCurves, "Norvex.MotionCurves")

}
