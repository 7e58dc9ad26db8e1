namespace Vantor.Server;

/// <summary>Ends a call with an error code and undoes what it changed. It never echoes what the caller sent.</summary>
public sealed class Refusal(string code, int status = 400) : Exception(code)
{
    public static Refusal InvalidRequest => new("invalid_request");
    public static Refusal RateLimited => new("rate_limited", 429);
    public static Refusal Forbidden => new("forbidden", 403);
    public static Refusal NotFound => new("not_found", 404);
    public static Refusal NotAuthenticated => new("not_authenticated", 401);
    public static Refusal TooLarge => new("too_large", 413);

    public int Status => status;
}
