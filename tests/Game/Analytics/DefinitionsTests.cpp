/*
 * Holds the definitions loaded from analytics/Definitions against the code: each id must be a
 * constant of some IEventIDConstantSource, each event type must exist, and each field must be
 * listed once and be readable. The ids are collected by reflection, so a new constant counts
 * without a change here.
 */
#include "Game/GameFixture.h"

#include "Engine/Analytics/AnalyticsDispatcher.h"
#include "Engine/Analytics/DataSourceAggregator.h"
#include "Engine/Analytics/StandardEvents.h"
#include "Hostside/Scene/ContentLoader.h"

#include <set>

namespace Tarrowby {
namespace {

// A field without a data source would be missing in the database. If a field can't be read, its whole event is lost.
TEST_F(GameTest, EveryReportedFieldCanBeReadOfItsEvent) {
    std::set<std::string, std::less<>> ids;
    for (const Type *source : Type::AllDerivedFrom(Type::Of<Norvex::IEventIDConstantSource>())) {
        for (const Constant &id : source->Constants())
            ids.insert(id.name);
    }
    const auto &aggregator =
        dynamic_cast<Norvex::DataSourceAggregator &>(*Norvex::ServiceRef<Norvex::IDataSourceAggregator>());
    const auto definitions = ContentLoader::Current().Load<Norvex::AnalyticsEventDefinitions>("analytics/Definitions");
    ASSERT_FALSE(definitions->events.empty());
    for (const auto &definition : definitions->events) {
        EXPECT_TRUE(ids.contains(definition.id)) << definition.id << " is no id";
        const Type *const type = definition.eventType;
        ASSERT_TRUE(type) << definition.id;
        // The event is newly created and nothing is filled in, so data sources have to cope with
        // unset members.
        const auto event = type->Create<Norvex::IGameEvent>();
        std::set<std::string_view> fields;
        for (const std::string &field : definition.data) {
            EXPECT_TRUE(fields.insert(field).second) << field << " is doubled in " << type->FullName();
            EXPECT_TRUE(aggregator.CanProvide(field, *event))
                << "Nobody can read " << field << " of " << type->FullName();
            // CanProvide only says that a source exists; reading the value can still throw.
            EXPECT_NO_THROW(aggregator.GetData(field, &*event)) << field << " of " << type->FullName();
        }
    }
}

}
}
