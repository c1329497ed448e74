#include "engine/objects/objects_fixture.h"

namespace korvelt {
namespace {

class EventTest : public ObjectTest {
 protected:
  std::string subeventsOf(std::string_view name) {
    std::vector<std::string> subevents;
    EXPECT_EQ(PIGESE(name, subevents), Status::Ok);
    std::string text;
    for (const std::string& each : subevents) text += each + " ";
    return text;
  }
};

TEST_F(EventTest, ComparisonsAndCombinations) {
  ASSERT_EQ(normal("X", 10, 2), Status::Ok);
  ASSERT_EQ(PICRSE("A", "", "X", "<", 0), Status::Ok);
  ASSERT_EQ(PICRSE("B", "", 1, ">=", "X"), Status::Ok);
  EXPECT_EQ(textOfEvent("A"), "X < 0.0");
  EXPECT_EQ(textOfEvent("B"), "1.0 >= X");
  ASSERT_EQ(PICRCE(EventType::Union, "U", "", {"A", "Nobody", "B"}), Status::Ok);
  EXPECT_EQ(subeventsOf("U"), "A B ");
  EXPECT_TRUE(wasTold("no subevent named Nobody")) << shown.text();
  ASSERT_EQ(PICRCE(EventType::Conditioned, "C", "", {"A", "U"}), Status::Ok);
  EventComparison comparison;
  EXPECT_EQ(PIGESS("U", comparison), Status::Failed);
  EXPECT_EQ(PIGESS("Nobody", comparison), Status::Failed);
}

TEST_F(EventTest, EventsChangeTheirKindAndLeaveNothingBehind) {
  ASSERT_EQ(normal("X", 10, 2), Status::Ok);
  ASSERT_EQ(PICRSE("A", "", "X", "<", 0), Status::Ok);
  ASSERT_EQ(PICRSE("B", "", "X", "<", 0), Status::Ok);
  ASSERT_EQ(PICRSE("E", "", "X", "<", 0), Status::Ok);
  const auto before = counts();
  ASSERT_EQ(PICHCE(EventType::Intersection, "E", "", {"A", "B", "A"}), Status::Ok);
  ASSERT_EQ(PICHCE(EventType::Union, "E", "", {"B"}), Status::Ok);
  EXPECT_EQ(subeventsOf("E"), "B ");
  ASSERT_EQ(PICHSE("E", "", "X", ">", 3), Status::Ok);
  EXPECT_EQ(subeventsOf("E"), "");
  EXPECT_EQ(textOfEvent("E"), "X > 3.0");
  EXPECT_EQ(counts(), before);
}

TEST_F(EventTest, BadEventsNameTheFaultAndChangeNothing) {
  ASSERT_EQ(normal("X", 10, 2), Status::Ok);
  ASSERT_EQ(PICRSE("A", "", "X", "<", 0), Status::Ok);
  ASSERT_EQ(PICRCE(EventType::Union, "U", "", {"A"}), Status::Ok);
  ASSERT_EQ(PICRPV("P", "", "A", ProbabilityAs::Probability), Status::Ok);
  const auto before = counts();
  const struct {
    std::function<Status()> request;
    std::string message;
  } cases[] = {
      {[] { return PICRSE("a", "", "X", "<", 0); }, "already an event named a"},
      {[] { return PICRSE("N", "", "Left", "<", "Right"); }, "no variable named: Left"},
      {[] { return PICRSE("N", "", "Left", "<", "Right"); }, "no variable named: Right"},
      {[] { return PICRSE("N", "", InputValue("X", 3), "<", 0); }, "X is not of dimension 3"},
      {[] { return PICRSE("N", "", "X", "!", 0); }, "Illegal relation: !"},
      {[] { return PICRCE(EventType::Union, "N", "", {}); }, "no subevents in N"},
      {[] { return PICRCE(EventType::Union, "N", "", {"N"}); }, "no subevents in N"},
      {[] { return PICRCE(EventType::Conditioned, "N", "", {"A"}); }, "by two events"},
      {[] {
         return PICRCE(EventType::Conditioned, "N", "", {"A", "Z"});
       },
       "subevent named Z"},
      {[] { return PICHCE(EventType::Union, "A", "", {"U"}); }, "Circular definition: A"},
      {[] { return PICHSE("A", "", "P", "<", 0); }, "Circular definition: A"},
      {[] { return PICHSE("N", "", "X", "<", 0); }, "no event named N"},
      {[] { return PIASMV("A", "X", 3); }, "X is not of dimension 3"},
      {[] { return PIASMV("U", "X"); }, "is not a single event"},
  };
  for (const auto& [request, message] : cases) {
    shown.clear();
    EXPECT_EQ(request(), Status::Failed) << message;
    EXPECT_TRUE(wasTold(message)) << shown.text();
  }
  EXPECT_EQ(counts(), before);
  EXPECT_EQ(textOfEvent("A"), "X < 0.0");
}

}  // namespace
}  // namespace korvelt
