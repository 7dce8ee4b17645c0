/*
 * Describes the fields of the numbers, curves and material parameters that motions share, as lists
 * of member pointers. The four asset types are also registered by name, while FloatReference is a
 * plain value held inside other types and only gets a description.
 */
#include "Engine/UI/Motion/MotionVariables.h"

#include "Foundation/Describe.h"

namespace Norvex {

void FloatVariable::Describe(TypeDescription<FloatVariable> type) {
    type.Base<DataAsset>().Fields<&FloatVariable::value>();
}
// Both sources are listed along with the switch, since useConstant decides only on reading which
// of them counts.
void FloatReference::Describe(TypeDescription<FloatReference> type) {
    type.Fields<&FloatReference::useConstant, &FloatReference::constantValue, &FloatReference::variable>();
}
void CurveVariable::Describe(TypeDescription<CurveVariable> type) {
    type.Base<DataAsset>().Fields<&CurveVariable::curve>();
}
void MaterialVariable::Describe(TypeDescription<MaterialVariable> type) {
    type.Base<DataAsset>()
        .Fields<&MaterialVariable::sourceMaterial, &MaterialVariable::startValue, &MaterialVariable::matParam,
                &MaterialVariable::instanceMaterial>();
}
void MotionCurves::Describe(TypeDescription<MotionCurves> type) {
    type.Base<DataAsset>()
        .Fields<&MotionCurves::posXCurve, &MotionCurves::posYCurve, &MotionCurves::rotationCurve,
                &MotionCurves::scaleCurve, &MotionCurves::materialCurve, &MotionCurves::particleCurve>();
}

DESCRIBED_TYPE(FloatVariable, "Norvex.FloatVariable")
DESCRIBED_TYPE(CurveVariable, "Norvex.CurveVariable")
DESCRIBED_TYPE(MaterialVariable, "Norvex.MaterialVariable")
DESCRIBED_TYPE(MotionCurves, "Norvex.MotionCurves")

}
