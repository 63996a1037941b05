#pragma once

#include "backend/request.h"

// The calls for statistics, leaderboards and the league.
namespace backend {

protocol::Empty SetStatistic(Request& request, const protocol::SetStatistic& call);
protocol::Board BoardPage(Request& request, const protocol::BoardPage& call);
protocol::Board BoardAround(Request& request, const protocol::BoardAround& call);
Json RunFunction(Request& request, const protocol::RunFunction& call);

}   // namespace backend
