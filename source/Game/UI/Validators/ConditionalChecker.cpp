/*
 * Describes the two abstract condition classes to the type system, ConditionalEvaluator on top of
 * ConditionalChecker and that on top of DataId, with no fields of their own.
 */
#include "Game/UI/Validators/ConditionalChecker.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void ConditionalChecker::Describe(TypeDescription<ConditionalChecker> type) { type.Base<DataId>(); }
DESCRIBED_TYPE(ConditionalChecker, "Tarrowby.ConditionalChecker")

void ConditionalEvaluator::Describe(TypeDescription<ConditionalEvaluator> type) { type.Base<ConditionalChecker>(); }
DESCRIBED_TYPE(ConditionalEvaluator, "Tarrowby.ConditionalEvaluator")

}
