#include "network/operations/BackendCall.h"

using BackendCall::Ask;

Task<GetLeaderboardDataResponse> NetworkManager::GetLeaderboardData(int userId, std::string apiToken, int productId,
                                                                    bool withFamily, bool withClass) {
  return Ask<GetLeaderboardDataResponse>(*this, BuildSettings::Instance->getLeaderboardData,
                                         {{"user_id", userId},
                                          {"api_token", apiToken},
                                          {"product_id", productId},
                                          {"with_family", withFamily},
                                          {"with_class", withClass}});
}

// --- News

Task<GetEventsResponse> NetworkManager::GetEvents(int userId, std::string apiToken, int productId, bool withClass,
                                                  bool withFamily, bool withLikes) {
  return Ask<GetEventsResponse>(*this, BuildSettings::Instance->getEvents,
                                {{"user_id", userId},
                                 {"api_token", apiToken},
                                 {"product_id", productId},
                                 {"with_class", withClass},
                                 {"with_family", withFamily},
                                 {"with_likes", withLikes}});
}

Task<RecordEventResponse> NetworkManager::RecordEvent(int userId, std::string apiToken, int productId, std::string tag,
                                                      Json parameters) {
  return Ask<RecordEventResponse>(*this, BuildSettings::Instance->recordEvent,
                                  {{"user_id", userId},
                                   {"api_token", apiToken},
                                   {"product_id", productId},
                                   {"tag", tag},
                                   {"parameters", parameters}});
}

Task<LikeEventResponse> NetworkManager::LikeEvent(int userId, std::string apiToken, int eventId) {
  return Ask<LikeEventResponse>(*this, BuildSettings::Instance->likeEvent,
                                {{"user_id", userId}, {"api_token", apiToken}, {"event_id", eventId}});
}

// --- Messages

Task<SendMessageResponse> NetworkManager::SendMessage(int senderUserId, std::string apiToken, int receiverUserId,
                                                      std::string messageBody) {
  return Ask<SendMessageResponse>(*this, BuildSettings::Instance->sendMessage,
                                  {{"sender_user_id", senderUserId},
                                   {"api_token", apiToken},
                                   {"receiver_user_id", receiverUserId},
                                   {"message_body", messageBody}});
}

Task<UpdateMessageResponse> NetworkManager::UpdateMessage(int receiverUserId, std::string apiToken,
                                                          std::vector<int> messageIds, bool read, bool deleteThem) {
  return Ask<UpdateMessageResponse>(*this, BuildSettings::Instance->updateMessage,
                                    {{"receiver_user_id", receiverUserId},
                                     {"api_token", apiToken},
                                     {"message_ids", ToJson(messageIds)},
                                     {"read", read},
                                     {"delete", deleteThem}});
}

Task<GetConversationalMessagesResponse> NetworkManager::GetConversationalMessages(int userId, std::string apiToken,
                                                                                  int partnerUserId) {
  return Ask<GetConversationalMessagesResponse>(
      *this, BuildSettings::Instance->getConversationalMessages,
      {{"user_id", userId}, {"api_token", apiToken}, {"partner_user_id", partnerUserId}});
}

Task<GetUnreadMessagesCountResponse> NetworkManager::GetUnreadMessagesCount(int userId, std::string apiToken) {
  return Ask<GetUnreadMessagesCountResponse>(*this, BuildSettings::Instance->getUnreadMessagesCount,
                                             {{"user_id", userId}, {"api_token", apiToken}});
}
