#pragma once
#include "backend/meta/Profiles.h"
#include "backend/meta/Tables.h"

// Three tasks a day, the same for everybody. Progress is kept in the profile.
namespace backend::tasks {

std::int64_t DayOf(double utc);  // days since 1970
// Pays finished tasks of the day before, and gives those of a new day. False: the day is still the same.
bool BeginDay(const Tables& tables, Profile& profile, double utc);
// The content of the "daily_quest" event.
Json Push(const Tables& tables, Profile& profile, double utc);
// The most that an action has done for any task.
enum class Growth { None, Some, Finished };
Growth Count(const Tables& tables, Profile& profile, const Json& action, double utc);
// Gives the reward of a finished task, once.
bool Collect(const Tables& tables, Profile& profile, const std::string& uid, double utc);

}  // namespace backend::tasks
