#pragma once
#include "backend/meta/Profiles.h"
#include "backend/meta/Tables.h"

// Three tasks a day, the same for everybody. Progress is kept in the profile.
namespace backend::tasks {

std::int64_t DayOf(double utc);  // since 1970
// Gives the tasks of a new day. False: it is the same one.
bool BeginDay(const Tables& tables, Profile& profile, double utc);
Json Push(const Tables& tables, Profile& profile, double utc);                       // of the "daily_quest" event
bool Count(const Tables& tables, Profile& profile, const Json& action, double utc);  // false: no task grew
// Gives the reward of a finished task, once.
bool Collect(const Tables& tables, Profile& profile, const std::string& uid, double utc);

}  // namespace backend::tasks
