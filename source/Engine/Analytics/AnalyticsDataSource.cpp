/*
 * Implements the parts of the data source base class that need no template: the error for
 * unreadable events, and the type description.
 */
#include "Engine/Analytics/AnalyticsDataSource.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Norvex {

AnalyticsDataSource::~AnalyticsDataSource() = default;

// Called by a provider's Get when the event is null or isn't of its parameter's class.
void AnalyticsDataSource::ThrowUnreadable(const IGameEvent *event, const Type &wanted) {
    throw CastError(event ? Format("{0} is no {1}", Type::OfObject(*event).FullName(), wanted.FullName())
                          : Format("There is no event to read {0} from", wanted.FullName()));
}

void AnalyticsDataSource::Describe(TypeDescription<AnalyticsDataSource> type) {
    type.Abstract().Interface<IAnalyticsDataSource>();
}
DESCRIBED_TYPE(AnalyticsDataSource, "Norvex.AnalyticsDataSource")

}
