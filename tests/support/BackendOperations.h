// The operations that the stand-in backend knows: what each must be sent, and what it answers when nothing that it
// remembers matters. Requests must have the same members in the same order, and values of the same kind or null.
#pragma once

#include <map>
#include <string>

struct BackendOperation {
  std::string request;
  std::string data;
};

#define USER R"("user_id":0,"api_token":"")"
#define USER_PRODUCT USER R"(,"product_id":0)"
#define REPORT R"("message":"","screenshot":"",)"

#define GOAL                                                                                           \
  R"({"user_id":101,"goal_id":3,"created_at":"2026-01-05 09:00:00","end_date":"2026-07-01 00:00:00",)" \
  R"("target_stars":250,"product_id":1,"name":"Steady"})"
#define NO_GOAL R"({"eligibility":{"can_have_goal":true,"reason":null},"goal":null,"progress":null})"

inline const std::map<std::string, BackendOperation> backendOperations = {
    // Accounts
    {"updatestudent", {"{" USER_PRODUCT R"(,"current_state":""})", R"("")"}},
    {"checkusername", {R"({"username":"","type":0})", R"({"available":true,"message":""})"}},
    {"getschools",
     {"{" USER R"(,"school_name":"","country_id":0})",
      R"({"schools":[{"id":301,"name":"Hill School","city":"Westford","postcode":"WF1 2AB"}]})"}},
    {"getdetailsfromclasscode",
     {R"({"class_code":"","product_id":0})",
      R"({"school":{"school_id":301,"school_name":"Hill School","postcode":"WF1 2AB","city":"Westford",
          "country":"England","address_line_one":"1 Hill Road","address_line_two":null,"address_line_three":null,
          "address_line_four":null},
          "class_object":{"class_id":41,"class_name":"Class 3","year_group":"3","product_id":1}})"}},
    {"updatemysettings",
     {"{" USER R"(,"settings":{"date_of_birth":"","first_name":"","last_name":"","school_id":0,"class_id_maths":0,
          "class_id_english":0,"family_id":0,"username":"","password":"","parent_first_name":"","parent_last_name":"",
          "parent_email":""}})",
      R"("")"}},
    {"assignparent",
     {R"({"student_id":0,"api_token":"","parent_email":"","parent_password":"","parent_user_id":0,
          "parent_api_token":""})",
      "null"}},
    {"unlockadult", {"{" USER R"(,"type":0,"password":""})", "null"}},
    {"unlockadultbypin", {"{" USER R"(,"pin":""})", "null"}},
    {"registerparent",
     {R"({"first_name":"","last_name":"","email":"","password":"","product_id":0,"linking":false,
          "marketing_opt_in":false})",
      "null"}},
    {"registerhomestudent",
     {R"({"parent_id":0,"api_token":"","product_id":0,"first_name":"","date_of_birth":"","last_name":""})", "null"}},
    {"registerschoolstudent",
     {R"({"username":"","password":"","first_name":"","last_name":"","date_of_birth":"","product_id":0,"school_id":0,
          "class_id":0})",
      "null"}},
    {"authenticateparent",
     {R"({"email":"","password":"","user_id":"","api_token":"","app_version":"","platform":"","product_id":0,
          "is_main_apps":true})",
      "null"}},
    {"authenticatestudent",
     {R"({"username":"","api_token":"","password":"","login_token":"","app_version":"","platform":"","product_id":0})",
      "null"}},
    {"getgrowthbookfeatureenabled", {"{" USER R"(,"feature_name":""})", R"({"is_feature_enabled":true})"}},

    // Content
    {"checkdatabase",
     {"{" USER_PRODUCT R"(,"date_from":"","country_id":0})",
      R"({"questions":[],"concepts":[],"concept_to_countries":[],"ares":[],"are_to_concepts":[],
          "are_to_countries":[]})"}},
    {"getquestions", {"{" USER_PRODUCT "}", "[]"}},
    {"getconcepts", {"{" USER_PRODUCT "}", R"({"concepts":[],"concept_to_countries":[]})"}},
    {"getcountries",
     {"{" USER "}", R"([{"id":1,"country_code":"eng","country":"England","updated_at":"2025-11-20 10:00:00"}])"}},
    {"getares", {"{" USER_PRODUCT "}", R"({"ares":[],"are_to_concepts":[],"are_to_countries":[]})"}},

    // Learning
    {"recordexerciseattempt",
     {R"({"exercise":{"question_attempts":[{"attempts":[{"time_taken":0,"correct":true,"incorrect_info":""}],
          "manipulatives":[0],"question_score":0.5,"question_id":0,"skipped":false}],"assessment_uuid":"","iteration":0,
          "exercise_attempt":0,"exercise_type_id":0,"added_extra_id":0,"attempt_date":"","previous_attempt_date":"",
          "concept_time_taken":0,"concept_stars":0,"concept_total_interactions":0,"concept_correct_first_attempts":0,
          "concept_type":"","user_id":0},"product_id":0,)" USER "}",
      R"("")"}},
    {"setreassessment",
     {"{" USER_PRODUCT R"(,"enter_reassessment":false,"kelvra_age":0.5,"assessment_uuid":""})", R"("")"}},
    {"checkreassessment", {"{" USER_PRODUCT "}", R"({"in_reassessment":false,"assessment_uuid":null})"}},
    {"getinitialdata", {"{" USER_PRODUCT "}", "null"}},
    {"getaddedextras", {"{" USER_PRODUCT "}", "null"}},
    {"removeaddedextra", {"{" USER R"(,"added_extra_id":0})", R"("")"}},
    {"assignaddedextra",
     {"{" USER R"(,"topic_id":0,"return_extra":false,"assigned_by_user_type_id":0,"date_to_show":""})", "null"}},
    {"setusergoal", {"{" USER R"(,"goal_id":0,"end_date":""})", R"("")"}},
    {"removeusergoal", {"{" USER_PRODUCT "}", R"("")"}},
    {"getavailablegoals",
     {"{" USER_PRODUCT R"(,"end_date":""})",
      R"([{"id":3,"type":1,"name":"Steady","kelvra_age_goal":8.5,"target_stars":250}])"}},
    {"getusersgoal", {"{" USER_PRODUCT "}", R"({"101":{"goal":)" GOAL "}}"}},
    {"getusersgoalsbyproduct",
     {R"({"user_ids":[0],"api_token":"","parent_id":0})",
      R"({"101":{"maths":)" NO_GOAL R"(,"tables":)" NO_GOAL R"(,"english":)" NO_GOAL R"(,"spell":)" NO_GOAL "}}"}},
    {"updaterewardstatus",
     {"{" USER R"(,"reward_id":0,"product_id":0})",
      R"({"reward":{"id":601,"reward":"A trip to the pool","stars_required":500,"reward_status_id":2,
          "created_by_user_type":5,"created_at":"2026-01-05 09:00:00","updated_at":"2026-01-05 09:00:00"}})"}},
    {"topicfeedback",
     {"{" USER R"(,"topic_id":0,"topic_type":"","hintsUsed":0,"rating":0,"message":"","app_version":"",
          "platform_name":""})",
      R"("")"}},
    {"reportquestion",
     {"{" USER R"(,"question_id":0,)" REPORT R"("device_model":"","app_version":"","platform_name":"",
          "platform_version":"","type":0})",
      R"("")"}},
    {"reporttopic",
     {R"({"api_token":"","user_id":0,"topic_id":0,)" REPORT R"("app_version":"","device_model":"","platform_name":"",
          "platform_version":"","type":0})",
      R"("")"}},

    // Friends
    {"getleaderboarddata",
     {"{" USER_PRODUCT R"(,"with_family":false,"with_class":false})",
      R"([{"id":101,"first_name":"Sam","last_name":"Hill","seven_days_stars":120,"all_time_stars":900,
          "current_streak":3,"longest_streak":8,"records":[],"badges":[],
          "tablesLeaderboardData":{"timesTables":{},"accessoryIsOnScreen":[{"Key":"hat","Value":true}]}}])"}},
    {"sendmessage", {R"({"sender_user_id":0,"api_token":"","receiver_user_id":0,"message_body":""})", R"("")"}},
    {"updatemessage",
     {R"({"receiver_user_id":0,"api_token":"","message_ids":[0],"read":false,"delete":false})", R"("")"}},
    {"getconversationalmessages",
     {"{" USER R"(,"partner_user_id":0})",
      R"([{"id":1,"sender_user_id":102,"receiver_user_id":101,"message_body":"Hi","read":0,
          "created_at":"2026-01-05 09:00:00"}])"}},
    {"getunreadmessagescount", {"{" USER "}", R"({"count":0})"}},
    {"recordevent", {"{" USER_PRODUCT R"(,"tag":"","parameters":{}})", R"("")"}},
    {"getevents",
     {"{" USER_PRODUCT R"(,"with_class":false,"with_family":false,"with_likes":false})",
      R"([{"id":901,"user_id":102,"family_id":11,"product_id":1,"created_at":"2026-01-05 09:00:00",
          "tag":"EARNEDBADGE","message":"Ann earned a badge","likes":[]}])"}},
    {"likeevent", {"{" USER R"(,"event_id":0})", R"("")"}},
};

#undef USER
#undef USER_PRODUCT
#undef REPORT
#undef GOAL
#undef NO_GOAL
