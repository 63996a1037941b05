#pragma once

#include "backend/request.h"

// The calls for a player's own data, and for reading what the operator has published.
namespace backend {

protocol::Empty SetUserData(Request& request, const protocol::SetUserData& call);
protocol::Values GetUserData(Request& request, const protocol::GetUserData& call);
protocol::Values GetMail(Request& request, const protocol::GetMail& call);
protocol::Empty DeleteMail(Request& request, const protocol::DeleteMail& call);
protocol::Empty SendSupport(Request& request, const protocol::SendSupport& call);
protocol::Empty SendEvents(Request& request, const protocol::SendEvents& call);
protocol::Values GetTitleData(Request& request, const protocol::GetTitleData& call);
protocol::Values GetRemoteSettings(Request& request, const protocol::GetRemoteSettings& call);

// Analytics events are kept for 30 days, or for as long as all of them together fit into `maxSize` bytes.
void DeleteOldEvents(Database& database, int64_t time, int64_t maxSize);

}   // namespace backend
